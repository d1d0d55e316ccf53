namespace RibbonRoom;

public sealed class BackKeyController : GameComponent
{
    public void GoBack(BoardSceneController scene)
    {
        if (Pointer.IsBlocked || GameRoot.Instance.IsAdOpen)
            return;
        if (Tutorials.IsInputBlocked)
            return;
        if (Tutorials.ActiveStep != null)
        {
            // If the tutorial step was shown in a popup, the same key press also closes that popup, but it does not leave the board.
            var mayPopupClose = Tutorials.DismissActiveStepAndCheckIfPopupMayClose();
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
        else if (home.CharacterScene.CharacterMakeoverController is { MakeoverEditPanel.IsActiveInTree: true })
            home.CharacterScene.OnCloseCharacterEditModeClicked();
        else if (home.CharacterScene.CharacterMakeoverController is { OptionPanel.IsActiveInTree: true } character)
            character.OnBackPressedInOptions();
        // The quit popup does not open during the reveal scene, in which the camera zooms in on the character, although the home screen is
        // active behind it.
        else if (home.HomeCanvas.Enabled && !home.MakeoverTaskSequence.RevealController.Node.IsActiveInTree)
            PopupManager.Open<QuitPopup>();
    }
}
