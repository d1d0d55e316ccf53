/*
 * Builds the steps for speeches, home screen buttons, popup buttons, the archive and the shop.
 * Many of them are ButtonSetByCallerTutorialStep objects that get a pointer kind here but no
 * button, while others receive a function that finds the button. Some short routes are completed
 * from their end: ArchiveInfo completes OpenBagForArchive and ArchiveTab, neither of which saves
 * its own completion, and FreeSupply does the same for ShopButton.
 */
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

public static partial class TutorialStepFactory
{
    /// <summary>
    /// The level conditions are exact: SecondMakeover and PlayLevelTwo open at player level 2 and
    /// ShopButton at level 3, so at level 4 none of the three can open. A screen change during
    /// SecondMakeover completes PlayLevelTwo as well.
    /// </summary>
    private static TutorialStepBase? CreateHomeScreenOrPopupStep(TutorialStepId stepId) =>
        stepId switch
        {
            NewCharacterSpeaks or CharacterLovesRoom => new CharacterSpeechTutorialStep
            {
                SavesCompletion = false,
                ReportsCompletion = false,
            },
            ButtonByArrow => new ButtonSetByCallerTutorialStep(TutorialHandOrArrow.ArrowFromTheSide) { SavesCompletion = false },
            ButtonByHand => new ButtonSetByCallerTutorialStep(TutorialHandOrArrow.Hand) { StepsToCompleteWithThis = [ButtonByArrow] },
            SecondButtonByHand => new ButtonSetByCallerTutorialStep(TutorialHandOrArrow.Hand),
            HomeScreenButton => new ButtonSetByCallerTutorialStep(TutorialHandOrArrow.ArrowFromAbove),
            BoardEventIcon => new ButtonSetByCallerTutorialStep(TutorialHandOrArrow.ArrowFromTheSide),
            BoardEventInfo => new ButtonSetByCallerTutorialStep(TutorialHandOrArrow.ArrowFromAbove),
            BoardEventPlay => new ButtonSetByCallerTutorialStep(TutorialHandOrArrow.Hand),
            OpenBagForArchive => new ButtonTutorialStep(() => BoardScreen.InventoryButton.Node, TutorialHandOrArrow.Hand)
            {
                HighlightsNewItems = false,
                SavesCompletion = false,
                ReportsCompletion = false,
                OpenCondition = CanArchiveAnyItemChain,
            },
            ArchiveTab => new ButtonSetByCallerTutorialStep(TutorialHandOrArrow.ArrowFromAbove)
            {
                SavesCompletion = false,
                ReportsCompletion = false,
                PausesGame = false,
                NextSteps = [ArchiveInfo],
            },
            ArchiveInfo => new ButtonSetByCallerTutorialStep(TutorialHandOrArrow.ArrowFromBelow)
            {
                PausesGame = false,
                StepsToCompleteWithThis = [OpenBagForArchive, ArchiveTab],
            },
            SecondMakeover => new HomeScreenButtonTutorialStep(home => home.MakeoverButtonNode)
            {
                OpenCondition = () => PlayerSave.User.Level == 2,
                IsCompletedByScreenChange = true,
                StepsToCompleteWithScreenChange = [PlayLevelTwo],
            },
            PlayLevelTwo => new HomeScreenButtonTutorialStep(home => home.PlayButtonNode)
            {
                OpenCondition = () => PlayerSave.User.Level == 2,
                IsCompletedByScreenChange = true,
            },
            ShopButton => new ButtonSetByCallerTutorialStep(TutorialHandOrArrow.ArrowFromBelow)
            {
                SavesCompletion = false,
                OpenCondition = () => PlayerSave.User.Level == 3,
            },
            FreeSupply => new FreeSupplyTutorialStep { PausesGame = false, StepsToCompleteWithThis = [ShopButton] },
            _ => null,
        };

    /// <summary>
    /// Keeps OpenBagForArchive closed until the archive has something to offer. An equal level is
    /// enough: a chain version with ArchivedAtPlayerLevel 12 passes at player level 12 but not at
    /// 11. With no archivable versions the result is false.
    /// </summary>
    private static bool CanArchiveAnyItemChain()
    {
        var chains = CurrentGame.ItemChains;
        return chains.IsSpawnerShelfEnabled()
            && chains.GetArchivableChainVersions().Exists(link => link.ArchivedAtPlayerLevel <= PlayerSave.User.Level);
    }
}
