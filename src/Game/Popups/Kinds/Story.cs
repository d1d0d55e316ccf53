/*
 * Opens the popup of a story chapter in the given state, with the payment for its chest if there
 * is one. PopupManager passes the values on unchanged and the factory adds the board's parts.
 */
namespace VevazAzovaz.Popups;

// The popup of the story chapters.
public static partial class PopupManager
{
    /// <param name="paid">What the finished chapter's chest will show.</param>
    public static void ShowSpecialTaskPopup(
        SpecialTaskData specialTaskData,
        SpecialTaskPopupState specialTaskPopupState,
        Payment? paid = null
    ) => ShowNow(() => Factory.ShowSpecialTaskPopup(specialTaskData, specialTaskPopupState, paid));
}

public sealed partial class PopupFactory
{
    /// <summary>
    /// The template is named because it differs from the class name. The board must have its scroll
    /// area by the time the presenter is initialized.
    /// </summary>
    public void ShowSpecialTaskPopup(SpecialTaskData specialTaskData, SpecialTaskPopupState specialTaskPopupState, Payment? paid) =>
        Show<SpecialTaskPopupPresenter>(true, template: "SpecialTaskPopup", initialize: presenter =>
            presenter.Initialize(specialTaskData, Board.BoardScrollableAreaController!, Board.BoardEntity, specialTaskPopupState, paid)
        );
}
