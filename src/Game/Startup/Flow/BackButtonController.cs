namespace RibbonRoom;

/// <summary>Answers the back key: ends a lesson, closes the top popup or panel, else leaves the board for home, else offers to quit.</summary>
public sealed class BackButtonController : BaseSubscriber
{
    public void GoBack(SceneController scene)
    {
        if (Pointer.Blocked || MasterController.Instance.IsAdsOpened)
            return;
        if (TutorialController.IsHolding)
            return;
        if (ActiveTutorialStepConfig != null)
        {
            // Out of a popup one press leads, as it always does; the board is not left by it.
            if (TutorialController.TryLeave() && PopupManager.IsAnyPopupActive())
                PopupManager.Service.GoBack();
            return;
        }

        if (PopupManager.IsAnyPopupActive())
            PopupManager.Service.GoBack();
        else if (CurrentGame.IsBoardShown)
            scene.ScreenNavigator.OpenMetaScreen();
        else if (scene.MetaContextService is { } home)
            GoBackAtHome(home);
    }

    private static void GoBackAtHome(HomeScreenService home)
    {
        if (home.MetaEditParent is { Children: [var editScreen, ..] })
            editScreen.Get<CharacterEditScreenController>()!.GoBack();
        else if (home.OptionGroupPanel is { IsActiveInTree: true })
            home.HomeUIController.OnEditBackClick();
        else if (home.MetaOptionPanel is { IsActiveInTree: true })
            home.HomeUIController.CharacterStageController.GoBackFromOptions();
        // The home screen stays behind in the world while the camera zooms in on the heroine.
        else if (home.MetaCanvas.Enabled && home.HomeUIController.RevealScene is not { Node.IsActiveInTree: true })
            PopupManager.Open<QuitPopup>();
    }
}
