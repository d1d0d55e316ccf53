namespace VevazAzovaz.Popups;

// The entry points of popups that the game does not have. A tap on their buttons is answered with a toast.
public static partial class PopupManager
{
    public static void ShowNotReady() => ToastAtPointer("key_notready");

    private static void ToastAtPointer(string key) => MasterController.Instance?.CommonFactoryService.WarningTextFactory
        .Throw(Camera.ToWorld(Pointer.Position) + Vector2.UnitY, Localizer.Text(key));
}
