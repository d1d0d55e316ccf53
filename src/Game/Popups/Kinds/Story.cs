namespace VevazAzovaz.Popups;

// The popup of the story chapters.
public static partial class PopupManager
{
    public static void ShowSpecialTaskPopup(SpecialTaskData specialTaskData, SpecialTaskPopupState specialTaskPopupState) =>
        ShowNow(PopupType.SpecialTask, () => Factory.ShowSpecialTaskPopup(specialTaskData, specialTaskPopupState));
}

public sealed partial class PopupFactory
{
    public void ShowSpecialTaskPopup(SpecialTaskData specialTaskData, SpecialTaskPopupState specialTaskPopupState) =>
        Show<SpecialTaskPopupPresenter>(true, template: "SpecialTaskPopup", initialize: presenter =>
            presenter.Initialize(specialTaskData, Board.BoardScrollableAreaController!, Board.BoardEntity, specialTaskPopupState)
        );
}
