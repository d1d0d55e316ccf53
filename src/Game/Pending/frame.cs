namespace VevazAzovaz.Startup { internal static class PendingOfFrame { extension(PopupManager) { public static void ShowQuitPopup() { } } } }
