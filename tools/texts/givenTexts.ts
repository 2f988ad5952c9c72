/*
 * Supplies ready-made entries for the calendar names and one picture path, in the same shape as
 * the entries of a source. Each language in the table has four strings of names, and `givenTexts`
 * splits them and pairs every name with the key at the same position in `calendarNames`. Nothing
 * but the position ties a name to its key, so the order of the strings, and of the names within
 * them, must not change. Empty and repeated names are looked for in `problemsInCalendar`, which
 * reads the result of `translationsOf` and reports this file as the place.
 */
import { calendarNames } from '../../src/i18n/localeRecord.ts'
import type { SourceEntry } from './sources.ts'

/** January to December, Jan to Dec (with May in full, as it is one key), Sunday to Saturday, Sun to Sat. */
type Names = readonly [months: string, shortMonths: string, days: string, shortDays: string]

/** The languages that are missing here take the names of the language that they fall back on. */
const names: Partial<Record<string, Names>> = {
  'de_DE.utf8.quivora': [
    'Januar, Februar, März, April, Mai, Juni, Juli, August, September, Oktober, November, Dezember',
    'Jan, Feb, Mär, Apr, Mai, Jun, Jul, Aug, Sep, Okt, Nov, Dez',
    'Sonntag, Montag, Dienstag, Mittwoch, Donnerstag, Freitag, Samstag',
    'So, Mo, Di, Mi, Do, Fr, Sa',
  ],
  'da_DK.utf8.quivora': [
    'Januar, Februar, Marts, April, Maj, Juni, Juli, August, September, Oktober, November, December',
    'Jan, Feb, Mar, Apr, Maj, Jun, Jul, Aug, Sep, Okt, Nov, Dec',
    'Søndag, Mandag, Tirsdag, Onsdag, Torsdag, Fredag, Lørdag',
    'Søn, Man, Tir, Ons, Tor, Fre, Lør',
  ],
  'es_ES.utf8.quivora': [
    'Enero, Febrero, Marzo, Abril, Mayo, Junio, Julio, Agosto, Septiembre, Octubre, Noviembre, Diciembre',
    'Ene, Feb, Mar, Abr, Mayo, Jun, Jul, Ago, Sep, Oct, Nov, Dic',
    'Domingo, Lunes, Martes, Miércoles, Jueves, Viernes, Sábado',
    'Do, Lu, Ma, Mi, Ju, Vi, Sa',
  ],
  'fr_FR.utf8.quivora': [
    'Janvier, Février, Mars, Avril, Mai, Juin, Juillet, Août, Septembre, Octobre, Novembre, Décembre',
    'Jan, Fév, Mar, Avr, Mai, Juin, Juil, Août, Sep, Oct, Nov, Déc',
    'Dimanche, Lundi, Mardi, Mercredi, Jeudi, Vendredi, Samedi',
    'Dim, Lun, Mar, Mer, Jeu, Ven, Sam',
  ],
  'it_IT.utf8.quivora': [
    'Gennaio, Febbraio, Marzo, Aprile, Maggio, Giugno, Luglio, Agosto, Settembre, Ottobre, Novembre, Dicembre',
    'Gen, Feb, Mar, Apr, Maggio, Giu, Lug, Ago, Set, Ott, Nov, Dic',
    'Domenica, Lunedì, Martedì, Mercoledì, Giovedì, Venerdì, Sabato',
    'Dom, Lun, Mar, Mer, Gio, Ven, Sab',
  ],
  'nl_NL.utf8.quivora': [
    'Januari, Februari, Maart, April, Mei, Juni, Juli, Augustus, September, Oktober, November, December',
    'Jan, Feb, Mrt, Apr, Mei, Jun, Jul, Aug, Sep, Okt, Nov, Dec',
    'Zondag, Maandag, Dinsdag, Woensdag, Donderdag, Vrijdag, Zaterdag',
    'Zo, Ma, Di, Wo, Do, Vr, Za',
  ],
  'nn_NO.utf8.quivora': [
    'Januar, Februar, Mars, April, Mai, Juni, Juli, August, September, Oktober, November, Desember',
    'Jan, Feb, Mar, Apr, Mai, Jun, Jul, Aug, Sept, Okt, Nov, Des',
    'Søndag, Mandag, Tirsdag, Onsdag, Torsdag, Fredag, Lørdag',
    'Sø., Ma., Ti., On., To., Fr., Lø.',
  ],
  'pt_PT.utf8.quivora': [
    'Janeiro, Fevereiro, Março, Abril, Maio, Junho, Julho, Agosto, Setembro, Outubro, Novembro, Dezembro',
    'Jan, Fev, Mar, Abr, Maio, Jun, Jul, Ago, Set, Out, Nov, Dez',
    'domingo, segunda-feira, terça-feira, quarta-feira, quinta-feira, sexta-feira, sábado',
    'Dom, Seg, Ter, Qua, Qui, Sex, Sab',
  ],
  'sv_SE.utf8.quivora': [
    'Januari, Februari, Mars, April, Maj, Juni, Juli, Augusti, September, Oktober, November, December',
    'Jan, Feb, Mar, Apr, Maj, Jun, Jul, Aug, Sep, Okt, Nov, Dec',
    'Söndag, Måndag, Tisdag, Onsdag, Torsdag, Fredag, Lördag',
    'Sön, Mån, Tis, Ons, Tor, Fre, Lör',
  ],
  'hr_HR.utf8.quivora': [
    'Siječanj, Veljača, Ožujak, Travanj, Svibanj, Lipanj, Srpanj, Kolovoz, Rujan, Listopad, Studeni, Prosinac',
    'Sij, Velj, Ožu, Tra, Svibanj, Lip, Srp, Kol, Ruj, Lis, Stu, Pro',
    'Nedjelja, Ponedjeljak, Utorak, Srijeda, Četvrtak, Petak, Subota',
    'Ned, Pon, Uto, Sri, Čet, Pet, Sub',
  ],
  'pl_PL.utf8.quivora': [
    'Styczeń, Luty, Marzec, Kwiecień, Maj, Czerwiec, Lipiec, Sierpień, Wrzesień, Październik, Listopad, Grudzień',
    'Sty, Lut, Mar, Kwi, Maj, Cze, Lip, Sie, Wrz, Paź, Lis, Gru',
    'Niedziela, Poniedziałek, Wtorek, Środa, Czwartek, Piątek, Sobota',
    'Nd, Pn, Wt, Śr, Czw, Pt, Sob',
  ],
  'cs_CZ.utf8.quivora': [
    'Leden, Únor, Březen, Duben, Květen, Červen, Červenec, Srpen, Září, Říjen, Listopad, Prosinec',
    'Led, Úno, Bře, Dub, Květen, Čvn, Čvc, Srp, Zář, Říj, Lis, Pro',
    'Neděle, Pondělí, Úterý, Středa, Čtvrtek, Pátek, Sobota',
    'Ne, Po, Út, St, Čt, Pá, So',
  ],
  'sk_SK.utf8.quivora': [
    'Január, Február, Marec, Apríl, Máj, Jún, Júl, August, September, Október, November, December',
    'Jan, Feb, Mar, Apr, Máj, Jún, Júl, Aug, Sep, Okt, Nov, Dec',
    'Nedeľa, Pondelok, Utorok, Streda, Štvrtok, Piatok, Sobota',
    'Ne, Po, Ut, St, Št, Pi, So',
  ],
  'lt_LT.utf8.quivora': [
    'Sausis, Vasaris, Kovas, Balandis, Gegužė, Birželis, Liepa, Rugpjūtis, Rugsėjis, Spalis, Lapkritis, Gruodis',
    'Saus., Vas., Kov., Bal., Gegužė, Birž., Liep., Rugp., Rugs., Spal., Lapkr., Gruod.',
    'Sekmadienis, Pirmadienis, Antradienis, Trečiadienis, Ketvirtadienis, Penktadienis, Šeštadienis',
    'Sk., Pr., An., Tr., Kt., Pn., Št.',
  ],
  'ro_RO.utf8.quivora': [
    'Ianuarie, Februarie, Martie, Aprilie, Mai, Iunie, Iulie, August, Septembrie, Octombrie, Noiembrie, Decembrie',
    'Ian, Feb, Mar, Apr, Mai, Iun, Iul, Aug, Sep, Oct, Noi, Dec',
    'Duminică, Luni, Marți, Miercuri, Joi, Vineri, Sâmbătă',
    'Dum, Lun, Mar, Mie, Joi, Vin, Sâm',
  ],
  'hu_HU.utf8.quivora': [
    'január, február, március, április, május, június, július, augusztus, szeptember, október, november, december',
    'jan., febr., márc., ápr., május, jún., júl., aug., szept., okt., nov., dec.',
    'vasárnap, hétfő, kedd, szerda, csütörtök, péntek, szombat',
    'V, H, K, Sze, Cs, P, Szo',
  ],
  'et_EE.utf8.quivora': [
    'Jaanuar, Veebruar, Märts, Aprill, Mai, Juuni, Juuli, August, September, Oktoober, November, Detsember',
    'Jaan, Veebr, Märts, Apr, Mai, Juuni, Juuli, Aug, Sept, Oktoober, Nov., Dets',
    'Pühapäev, Esmaspäev, Teisipäev, Kolmapäev, Neljapäev, Reede, Laupäev',
    'P, E, T, K, N, R, L',
  ],
  'bg_BG.utf8.quivora': [
    'Януари, Февруари, Март, Април, Май, Юни, Юли, Август, Септември, Октомври, Ноември, Декември',
    'Ян, Февр, Мар, Апр, Май, Юни, Юли, Авг, Септ, Окт, Ное, Дек',
    'Неделя, Понеделник, Вторник, Сряда, Четвъртък, Петък, Събота',
    'Нед, Пон, Вт, Ср, Четв, Пет, Съб',
  ],
  'el_GR.utf8.quivora': [
    'Ιανουάριος, Φεβρουάριος, Μάρτιος, Απρίλιος, Μάιος, Ιούνιος, Ιούλιος, Αύγουστος, Σεπτέμβριος, Οκτώβριος, Νοέμβριος, Δεκέμβριος',
    'Ιαν, Φεβ, Μαρ, Απρ, Μάιος, Ιούν, Ιούλ, Αυγ, Σεπ, Οκτ, Νοε, Δεκ',
    'Κυριακή, Δευτέρα, Τρίτη, Τετάρτη, Πέμπτη, Παρασκευή, Σάββατο',
    'Κυρ, Δευ, Τρι, Τετ, Πεμ, Παρ, Σαβ',
  ],
  'ka_GE.utf8.quivora': [
    'იანვარი, თებერვალი, მარტი, აპრილი, მაისი, ივნისი, ივლისი, აგვისტო, სექტემბერი, ოქტომბერი, ნოემბერი, დეკემბერი',
    'იან, თებ, მარ, აპრ, მაისი, ივნ, ივლ, აგვ, სექ, ოქტ, ნოე, დეკ',
    'კვირა, ორშაბათი, სამშაბათი, ოთხშაბათი, ხუთშაბათი, პარასკევი, შაბათი',
    'კვ, ორშ, სამშ, ოთხშ, ხუთშ, პარ, შაბ',
  ],
  'ru_RU.utf8.quivora': [
    'Январь, Февраль, Март, Апрель, Май, Июнь, Июль, Август, Сентябрь, Октябрь, Ноябрь, Декабрь',
    'Январь, Февраль, Март, Апрель, Май, Июнь, Июль, Август, Сентябрь, Октябрь, Ноябрь, Декабрь',
    'Воскресенье, Понедельник, Вторник, Среда, Четверг, Пятница, Суббота',
    'Вс, Пн, Вт, Ср, Чт, Пт, Сб',
  ],
  'tr_TR.utf8.quivora': [
    'Ocak, Şubat, Mart, Nisan, Mayıs, Haziran, Temmuz, Ağustos, Eylül, Ekim, Kasım, Aralık',
    'Ock, Şub, Mart, Nis, Mayıs, Haz, Tem, Ağu, Eyl, Ekim, Kasım, Ara',
    'Pazar, Pazartesi, Salı, Çarşamba, Perşembe, Cuma, Cumartesi',
    'Paz, Pzt, Salı, Çar, Perş, Cum, Cmt',
  ],
  'uk_UA.utf8.quivora': [
    'Січень, Лютий, Березень, Квітень, Травень, Червень, Липень, Серпень, Вересень, Жовтень, Листопад, Грудень',
    'Січ, Лют, Бер, Квіт, Травень, Черв, Лип, Сер, Вер, Жов, Лис, Гру',
    "Неділя, Понеділок, Вівторок, Середа, Четвер, П'ятниця, Субота",
    'Нд, Пон, Вт, Ср, Чт, П’ятн, Суб',
  ],
  'ja_JP.utf8.quivora': [
    '1月, 2月, 3月, 4月, 5月, 6月, 7月, 8月, 9月, 10月, 11月, 12月',
    '1月, 2月, 3月, 4月, 5月, 6月, 7月, 8月, 9月, 10月, 11月, 12月',
    '日曜日, 月曜日, 火曜日, 水曜日, 木曜日, 金曜日, 土曜日',
    '日, 月, 火, 水, 木, 金, 土',
  ],
  'vi_VN.utf8.quivora': [
    'Tháng 1, Tháng 2, Tháng 3, Tháng 4, Tháng 5, Tháng 6, Tháng 7, Tháng 8, Tháng 9, Tháng 10, Tháng 11, Tháng 12',
    'Thg1, Thg2, Thg3, Thg4, Tháng 5, Thg6, Thg7, Thg8, Thg9, Thg10, Thg11, Thg12',
    'Chủ Nhật, Thứ Hai, Thứ Ba, Thứ Tư, Thứ Năm, Thứ Sáu, Thứ Bảy',
    'CN, T.2, T.3, T.4, T.5, T.6, T.7',
  ],
  'zh_CN.utf8.quivora': [
    '一月, 二月, 三月, 四月, 五月, 六月, 七月, 八月, 九月, 十月, 十一月, 十二月',
    '一月, 二月, 三月, 四月, 五月, 六月, 七月, 八月, 九月, 十月, 十一月, 十二月',
    '周日, 周一, 周二, 周三, 周四, 周五, 周六',
    '周日, 周一, 周二, 周三, 周四, 周五, 周六',
  ],
  'zh_TW.utf8.quivora': [
    '一月, 二月, 三月, 四月, 五月, 六月, 七月, 八月, 九月, 十月, 十一月, 十二月',
    '一月, 二月, 三月, 四月, 五月, 六月, 七月, 八月, 九月, 十月, 十一月, 十二月',
    '星期日, 星期一, 星期二, 星期三, 星期四, 星期五, 星期六',
    '日, 一, 二, 三, 四, 五, 六',
  ],
  'id_ID.utf8.quivora': [
    'Januari, Februari, Maret, April, Mei, Juni, Juli, Agustus, September, Oktober, November, Desember',
    'Jan, Feb, Mar, Apr, Mei, Jun, Jul, Agu, Sep, Okt, Nov, Des',
    'Minggu, Senin, Selasa, Rabu, Kamis, Jumat, Sabtu',
    'Min, Sen, Sel, Rab, Kam, Jum, Sab',
  ],
  'km_KH.utf8.quivora': [
    'ខែមករា, ខែកុម្ភៈ, ខែមីនា, ខែមេសា, ខែឧសភា, ខែមិថុនា, ខែកក្កដា, ខែសីហា, ខែកញ្ញា, ខែតុលា, ខែវិច្ឆិកា, ខែធ្នូ',
    'មករា, កុម្ភៈ, មីនា, មេសា, ខែឧសភា, មិថុនា, កក្កដា, សីហា, កញ្ញា, តុលា, វិច្ឆិកា, ធ្នូ',
    'ថ្ងៃអាទិត្យ, ថ្ងៃចន្ទ, ថ្ងៃអង្គារ, ថ្ងៃពុធ, ថ្ងៃព្រហស្បតិ៍, ថ្ងៃសុក្រ, ថ្ងៃសៅរ៍',
    'អាទិត្យ, ចន្ទ, អង្គារ, ពុធ, ព្រហស្បតិ៍, សុក្រ, សៅរ៍',
  ],
  'ms_MY.utf8.quivora': [
    'Januari, Februari, Mac, April, Mei, Jun, Julai, Ogos, September, Oktober, November, Disember',
    'Jan, Feb, Mac, Apr, Mei, Jun, Jul, Ogo, Sep, Okt, Nov, Dis',
    'Ahad, Isnin, Selasa, Rabu, Khamis, Jumaat, Sabtu',
    'Aha, Isn, Sel, Rab, Kha, Jum, Sab',
  ],
  'my_MM.utf8.quivora': [
    'ဇန်နဝါရီလ, ဖေဖော်ဝါရီလ, မတ်လ, ဧပြီလ, မေ, ဇွန်လ, ဇူလိုင်လ, ဩဂုတ်လ, စက်တင်ဘာလ, အောက်တိုဘာလ, နိုဝင်ဘာလ, ဒီဇင်ဘာလ',
    'ဇန်နဝါရီ, ဖေဖော်ဝါရီ, မတ်, ဧပြီ, မေ, ဇွန်, ဇူလိုင်, ဩဂုတ်, စက်တင်ဘာ, အောက်တိုဘာ, နိုဝင်ဘာ, ဒီဇင်ဘာ',
    'တနင်္ဂနွေနေ့, တနင်္လာနေ့, အင်္ဂါနေ့, ဗုဒ္ဓဟူးနေ့, ကြာသပတေးနေ့, သောကြာနေ့, စနေနေ့',
    'တနင်္ဂနွေ, တနင်္လာ, အင်္ဂါ, ဗုဒ္ဓဟူး, ကြာသပတေး, သောကြာ, စနေ',
  ],
  'th_TH.utf8.quivora': [
    'มกราคม, กุมภาพันธ์, มีนาคม, เมษายน, พฤษภาคม, มิถุนายน, กรกฎาคม, สิงหาคม, กันยายน, ตุลาคม, พฤศจิกายน, ธันวาคม',
    'ม.ค., ก.พ., มี.ค., เม.ย., พฤษภาคม, มิ.ย., ก.ค., ส.ค., ก.ย., ต.ค., พ.ย., ธ.ค.',
    'อาทิตย์, จันทร์, อังคาร, พุธ, พฤหัสบดี, ศุกร์, เสาร์',
    'อา, จ, อ, พ, พฤ, ศ, ส',
  ],
}

/**
 * The order has to be that of the tuple `Names`, because `givenTexts` uses one index for both:
 * index 0 is the full months, 1 the short months, 2 the full days and 3 the short days. If two
 * lists were swapped here, types would still fit, as all are lists of keys, but full names would
 * land under short keys. Within each list the keys have to run as the names do, from January and
 * from Sunday.
 */
const keys = [calendarNames.MONTH, calendarNames.SHORTMONTH, calendarNames.DAY, calendarNames.SHORTDAY]

/** The languages that have a picture of their own in the empty moments feed. */
const pictures: Partial<Record<string, string>> = {
  de: '_deutsch',
  es: '_spanish',
  fr: '_french',
  it: '_italian',
  tr: '_turkish',
  zh: '_chinese',
}

/** What no translator has to write: the month and day names, and the path of a picture. */
export function givenTexts(id: string): SourceEntry[] {
  // The table is keyed by the full id, so `de_DE.utf8.quivora` finds its names and a bare `de`
  // finds nothing. This differs from `pictures`, which is keyed by the first two letters.
  const lists = names[id]
  // A language without names gets no picture entry either, even if its two letters stand in
  // `pictures`. `bs_BA.utf8.quivora`, for example, is not in the table and leaves here with an
  // empty list. Whoever adds a language of its own to `names` therefore also gives it a picture
  // path, and the file at that path has to exist.
  if (!lists) return []
  // `flatMap` joins the four lists into one. The key for May occurs among both the full and the
  // short months, so two entries with the same category and text come out. That does no harm as
  // long as both strings spell it alike, as with `Mayo` in the Spanish ones or `Svibanj` in the
  // Croatian ones. With an abbreviation in the second string, the result would depend on which
  // entry is taken last.
  const calendar = lists.flatMap((list, index) => {
    // The separator is a comma followed by one space. Blanks, hyphens and full stops inside a name
    // survive, so `Thứ Hai`, `segunda-feira` and `Saus.` each stay whole. A comma without the
    // space would leave two names in one piece and move all later names of that list one key
    // forward.
    const values = list.split(', ')
    // The keys lead and the names follow: in the first German string, position 2 holds `März`,
    // which goes to the third key of `MONTH`. If a string has too few names, the keys left over
    // get an empty value, which `problemsInCalendar` treats as lacking. Surplus names at the end
    // are dropped without a message. Equal names in different lists are fine, as in Japanese,
    // where full and short months are the same, because repetition is checked within one list.
    return (keys[index] ?? []).map((text, at) => ({ category: 'mobileApp', text, value: values[at] ?? '' }))
  })
  // The first two letters of the id choose the suffix. `de_DE.utf8.quivora` gives `de`, then
  // `_deutsch`, and the path ends in `MomentsPosts_mobile_deutsch.png`. `nl` has no suffix, so
  // Dutch gets the plain `MomentsPosts_mobile.png`. Both `zh_CN` and `zh_TW` arrive at `_chinese`.
  // The path is relative to `public`, where languages.test.ts checks that the file exists.
  const picture = {
    category: 'moments',
    text: '[placeholder_image_mobile_src]',
    value: `img/moments_placeholder/MomentsPosts_mobile${pictures[id.slice(0, 2)] ?? ''}.png`,
  }
  // The German strings hold 12, 12, 7 and 7 names; with as many keys that makes 38 calendar
  // entries, and the picture is the 39th.
  return [...calendar, picture]
}
