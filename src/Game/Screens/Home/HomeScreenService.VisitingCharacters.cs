/*
 * Opens and closes the screen for visiting a character, with the loading screen covering each
 * change. The bottom bar is hidden and the visit screen created inside the cover callback; on
 * closing, the visit screen is destroyed in such a callback too.
 */
namespace RibbonRoom;

public partial class HomeScreenService
{
    /// <summary>Visits a character whose makeover is complete. The loading screen hides the change.</summary>
    public void VisitCharacter(int characterLevel)
    {
        SoundEffects.Play(SoundController.Sounds.LoadingScreen);
        GameRoot
            .LoadingScreenController.CoverScreen(() =>
            {
                HomeUIController.HideBottomBar();
                OpenCharacterVisitScreen(characterLevel);
            })
            .FireAndForget();
    }

    /// <summary>
    /// BoardInitialized must have come first, since the visit screen is given MakeoverData.
    /// </summary>
    private void OpenCharacterVisitScreen(int characterLevel)
    {
        PopupManager.Close<CharacterCollectionPopup>(withoutSound: true);
        ViewFactory
            .Create<CharacterVisitScreen>("CharacterEditScreen", CharacterVisitScreenParent)
            .Initialize(CurrentGame.Player!, MakeoverData!, characterLevel)
            .FireAndForget();
    }

    public void CloseCharacterVisit(Node visitScreen)
    {
        SoundEffects.Play(SoundController.Sounds.LoadingScreen);
        // Input stays blocked from here until the last callback of the loading screen ends the
        // block.
        InputBlocker.BlockInputForScreenChange();
        GameRoot
            .LoadingScreenController.CoverAndUncoverScreen(visitScreen.Destroy, () => InputBlocker.EndInputBlockOfScreenChange())
            .FireAndForget();
    }
}
