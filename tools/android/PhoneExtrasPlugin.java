package app.phone;

import android.app.NotificationManager;
import android.content.Intent;
import android.content.pm.PackageManager;
import android.os.Build;
import androidx.appcompat.app.AlertDialog;
import com.getcapacitor.JSArray;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;

/** What no published plugin offers. The page's side is src/platform/phoneExtras.ts. */
@CapacitorPlugin(name = "PhoneExtras")
public class PhoneExtrasPlugin extends Plugin {

    private boolean isLaunchShareReplayed = false;

    @PluginMethod
    public void getInstallFacts(PluginCall call) {
        JSObject facts = new JSObject();
        facts.put("playStoreInstalled", isInstalled("com.android.vending"));
        facts.put("installer", installer());
        call.resolve(facts);
    }

    @PluginMethod
    public void getNotificationPermission(PluginCall call) {
        JSObject permission = new JSObject();
        permission.put("isEnabled", getContext().getSystemService(NotificationManager.class).areNotificationsEnabled());
        call.resolve(permission);
    }

    /** Answers with the position of the chosen button, counted from 1, or with 0 for the back key. */
    @PluginMethod
    public void confirm(PluginCall call) {
        JSArray given = call.getArray("buttons", new JSArray());
        String[] labels = new String[given.length()];
        for (int i = 0; i < labels.length; i++) labels[i] = given.optString(i);
        getActivity().runOnUiThread(() -> showConfirm(call, labels));
    }

    /** The share plugin announces the share that started the app before the page is there to hear it. */
    @PluginMethod
    public void replayLaunchShare(PluginCall call) {
        Intent intent = getActivity().getIntent();
        String action = intent.getAction();
        boolean isShare = Intent.ACTION_SEND.equals(action) || Intent.ACTION_SEND_MULTIPLE.equals(action);
        if (isShare && !isLaunchShareReplayed) {
            isLaunchShareReplayed = true;
            getActivity().runOnUiThread(() -> getBridge().onNewIntent(intent));
        }
        call.resolve();
    }

    private void showConfirm(PluginCall call, String[] labels) {
        String title = call.getString("title", "");
        String message = call.getString("message", "");
        int count = labels.length;
        AlertDialog.Builder dialog = new AlertDialog.Builder(getActivity());
        dialog.setOnCancelListener(d -> answer(call, 0));

        if (count > 3) {
            // A dialog has room for three buttons; more become a list, which takes the message's place.
            dialog.setTitle(message.isEmpty() ? title : message);
            dialog.setItems(labels, (d, index) -> answer(call, index + 1));
        } else {
            dialog.setTitle(title).setMessage(message);
            if (count > 0) dialog.setPositiveButton(labels[count - 1], (d, which) -> answer(call, count));
            if (count > 1) dialog.setNegativeButton(labels[count - 2], (d, which) -> answer(call, count - 1));
            if (count > 2) dialog.setNeutralButton(labels[0], (d, which) -> answer(call, 1));
        }
        dialog.show();
    }

    private static void answer(PluginCall call, int position) {
        JSObject result = new JSObject();
        result.put("position", position);
        call.resolve(result);
    }

    private boolean isInstalled(String packageName) {
        try {
            getContext().getPackageManager().getPackageInfo(packageName, 0);
            return true;
        } catch (PackageManager.NameNotFoundException notInstalled) {
            return false;
        }
    }

    private String installer() {
        PackageManager packages = getContext().getPackageManager();
        String own = getContext().getPackageName();
        if (Build.VERSION.SDK_INT < Build.VERSION_CODES.R) return packages.getInstallerPackageName(own);
        try {
            return packages.getInstallSourceInfo(own).getInstallingPackageName();
        } catch (PackageManager.NameNotFoundException unknown) {
            return null;
        }
    }
}
