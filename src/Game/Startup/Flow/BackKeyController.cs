namespace RibbonRoom;

public sealed class BackKeyController : GameComponent
{
    public void GoBack(BoardSceneController scene)
    {
        if (Pointer.IsBlocked || GameRoot.Instance.IsAdOpen)
            return;
        if (TutorialController.IsInputBlocked)
            return;
        if (ActiveTutorialStepConfig != null)
        {
            // If the tutorial step was shown in a popup, the same key press also closes that popup, but it does not leave the board.
            var mayPopupClose = TutorialController.DismissActiveStepAndCheckIfPopupMayClose();
            if (mayPopupClose && PopupManager.IsAnyPopupActive())
                PopupManager.PopupStack.OnEscapePressed();
            return;
        }

        if (PopupManager.IsAnyPopupActive())
            PopupManager.PopupStack.OnEscapePressed();
        else if (CurrentGame.IsBoardShown)
            scene.ScreenNavigator.OpenMetaScreen();
        else if (scene.HomeScreenService is { } home)
            GoBackOnHomeScreen(home);
    }

    private static void GoBackOnHomeScreen(HomeScreenService home)
    {
        if (home.CharacterVisitScreenParent is { Children: [var editScreen, ..] })
            editScreen.GetComponent<CharacterVisitScreen>()!.OnBackPressed();
        else if (home.MakeoverEditPanel is { IsActiveInTree: true })
            home.HomeUIController.OnCloseCharacterEditModeClicked();
        else if (home.MakeoverOptionPanel is { IsActiveInTree: true })
            home.HomeUIController.CharacterMakeoverController.OnBackPressedInOptions();
        // The quit popup does not open during the reveal scene, in which the camera zooms in on the character, although the home screen is
        // active behind it.
        else if (home.HomeCanvas.Enabled && home.HomeUIController.RevealController is not { Node.IsActiveInTree: true })
            PopupManager.Open<QuitPopup>();
    }
}
