/*
 * Shows two popups through ShowNow, passing the factory a callback that fills each one.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowTaskDebuggerPopup()
    {
        // Does nothing for non-testers, or while this popup is already active, so repeated calls
        // don't stack it.
        if (VeskClient.IsTester() && !IsPopupActive<TaskDebuggerPopup>())
            ShowNow(() => Factory.Show<TaskDebuggerPopup>(true, popup => popup.RefreshContent()));
    }

    /// <param name="pages">The view of a <see cref="TesterPopup"/>.</param>
    public static void ShowTesterPopup(string pages, ITesterHandler testerHandler) =>
        ShowNow(() => Factory.Show<TesterPopup>(true, popup => popup.Inject(testerHandler), template: pages));
}
