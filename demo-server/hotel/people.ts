import type { Department } from './groups'
import type { Role } from './rights'

type Gender = 'female' | 'male' | 'diverse'
type Job = [position: string, department: Department, role: Role]
export type Person = [givenName: string, surName: string, gender: Gender, ...Job]

/** In the order of their IDs in `USER`. */
export const cast: Person[] = [
  ['Helena', 'Brandt', 'female', 'General Manager', 'Management', 'manager'],
  ['Jonas', 'Weller', 'male', 'Receptionist', 'Front Office', 'reception'],
  ['Marek', 'Novak', 'male', 'Technician', 'Maintenance', 'technician'],
  ['Amara', 'Okafor', 'female', 'Room Attendant', 'Housekeeping', 'attendant'],
  ['Lina', 'Haddad', 'female', 'Trainee', 'Front Office', 'reception'],
  ['Paul', 'Lindner', 'male', 'Restaurant Manager', 'Service', 'staff'],
  ['Viktor', 'Sorin', 'male', 'Night Auditor', 'Front Office', 'reception'],
  ['Noor', 'Rahimi', 'female', 'Night Auditor', 'Front Office', 'reception'],
  ['Sofia', 'Marchetti', 'female', 'Revenue Manager', 'Management', 'staff'],
  ['Ralf', 'Dornbach', 'male', 'Lift Engineer', 'Contractors', 'outside'],
  ['Ines', 'Carvalho', 'female', 'Executive Housekeeper', 'Housekeeping', 'supervisor'],
  ['Tobias', 'Reuter', 'male', 'Chief Engineer', 'Maintenance', 'dispatcher'],
  ['Carla', 'Jansen', 'female', 'Resort Manager', 'Management', 'manager'],
  ['Georg', 'Falk', 'male', 'Concierge', 'Front Office', 'reception'],
]

const givenNames: [string, Gender][] = [
  ['Mia', 'female'],
  ['Emre', 'male'],
  ['Daria', 'female'],
  ['Luca', 'male'],
  ['Fatima', 'female'],
  ['Niklas', 'male'],
  ['Yuki', 'female'],
  ['Samuel', 'male'],
  ['Olga', 'female'],
  ['Kim', 'diverse'],
  ['Teresa', 'female'],
  ['Andrei', 'male'],
  ['Zoë', 'female'],
  ['Kwame', 'male'],
  ['Marta', 'female'],
  ['Felix', 'male'],
  ['Priya', 'female'],
  ['Mateo', 'male'],
  ['Agnieszka', 'female'],
  ['Omar', 'male'],
  ['Clara', 'female'],
  ['Dimitri', 'male'],
  ['Linh', 'female'],
  ['Henrik', 'male'],
  ['Rosa', 'female'],
  ['Tariq', 'male'],
  ['Elif', 'female'],
  ['Bruno', 'male'],
  ['Svenja', 'female'],
  ['Ivan', 'male'],
  ['Leila', 'female'],
  ['Oskar', 'male'],
  ['Nadia', 'female'],
  ['Joaquín', 'male'],
  ['Greta', 'female'],
  ['David', 'male'],
  ['Esther', 'female'],
]

const surNames = `Albrecht Yilmaz Petrescu Ferraro Benali Sommer Tanabe Adeyemi Kovač Lorenz Almeida Munteanu
  Vermeer Mensah Zielinski Hartwig Nair Ortega Wójcik Saleh Neumann Pappas Tran Dahl Delgado Aziz Demir Costa
  Schönberger Horvat Farouk Lindqvist Moreau Ibarra Winkler O'Neill Baptiste Krüger Santos Keller Varga`.split(
  /\s+/,
)

const attendant: Job = ['Room Attendant', 'Housekeeping', 'attendant']
const receptionist: Job = ['Receptionist', 'Front Office', 'reception']

const cityJobs: Job[] = [
  attendant,
  receptionist,
  attendant,
  ['Chef de Partie', 'Kitchen', 'staff'],
  ['Chef de Rang', 'Service', 'staff'],
  ['Electrician', 'Maintenance', 'technician'],
  attendant,
  ['Concierge', 'Front Office', 'reception'],
  ['Floor Supervisor', 'Housekeeping', 'supervisor'],
  ['Cook', 'Kitchen', 'staff'],
  ['Laundry Attendant', 'Housekeeping', 'attendant'],
  ['Bartender', 'Service', 'staff'],
]

const resortJobs: Job[] = [
  receptionist,
  attendant,
  ['Pool Technician', 'Maintenance', 'technician'],
  ['Spa Therapist', 'Spa', 'staff'],
  ['Sous Chef', 'Kitchen', 'staff'],
  attendant,
  ['Head of Breakfast', 'Service', 'staff'],
  ['Floor Supervisor', 'Housekeeping', 'supervisor'],
  ['Gardener', 'Maintenance', 'technician'],
]

function pick<Item>(list: Item[], index: number): Item {
  const item = list[index % list.length]
  if (item === undefined) throw new Error('The list is empty')
  return item
}

/** The rest of the staff; every third works in the resort. The name lists' lengths share no divisor. */
export function extra(index: number): { person: Person; inResort: boolean } {
  const inResort = index % 3 === 2
  const trio = Math.floor(index / 3)
  const job = inResort ? pick(resortJobs, trio) : pick(cityJobs, index - trio)
  const [givenName, gender] = pick(givenNames, index)
  return { person: [givenName, pick(surNames, index), gender, ...job], inResort }
}
