using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

public static partial class TutorialStepFactory
{
    private static TutorialStepBase? CreateHomeScreenOrPopupStep(TutorialStepId stepId) =>
        stepId switch
        {
            NewCharacterSpeaks or CharacterLovesRoom => new CharacterSpeechTutorialStep
            {
                SavesCompletion = false,
                ReportsCompletion = false,
            },
            ButtonByArrow => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromTheSide) { SavesCompletion = false },
            ButtonByHand => new AssignedButtonTutorialStep(TutorialHandOrArrow.Hand) { StepsToCompleteWithThis = [ButtonByArrow] },
            SecondButtonByHand => new AssignedButtonTutorialStep(TutorialHandOrArrow.Hand),
            HomeScreenButton => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromAbove),
            BoardEventIcon => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromTheSide),
            BoardEventInfo => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromAbove),
            BoardEventPlay => new AssignedButtonTutorialStep(TutorialHandOrArrow.Hand),
            OpenBagForArchive => new ButtonTutorialStep(() => BoardScreen.InventoryButton.Node, TutorialHandOrArrow.Hand)
            {
                SavesCompletion = false,
                ReportsCompletion = false,
                OpenCondition = CanArchiveAnyItemChain,
            },
            ArchiveTab => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromAbove)
            {
                SavesCompletion = false,
                ReportsCompletion = false,
                PausesGame = false,
                NextSteps = [ArchiveInfo],
            },
            ArchiveInfo => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromBelow)
            {
                PausesGame = false,
                StepsToCompleteWithThis = [OpenBagForArchive, ArchiveTab],
            },
            SecondMakeover => new HomeScreenButtonTutorialStep(home => home.MakeoverButtonNode)
            {
                OpenCondition = () => PlayerSave.User.Level == 2,
            },
            PlayLevelTwo => new HomeScreenButtonTutorialStep(home => home.PlayButtonNode)
            {
                OpenCondition = () => PlayerSave.User.Level == 2,
            },
            ShopButton => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromBelow)
            {
                SavesCompletion = false,
                OpenCondition = () => PlayerSave.User.Level == 3,
            },
            FreeSupply => new AssignedButtonTutorialStep(TutorialHandOrArrow.ArrowFromAbove)
            {
                PausesGame = false,
                StepsToCompleteWithThis = [ShopButton],
            },
            _ => null,
        };

    private static bool CanArchiveAnyItemChain()
    {
        var chains = Board.Features.ItemChainManager;
        return chains.IsSpawnerShelfEnabled()
            && chains.GetArchivableChainVersions().Exists(link => link.ArchivedAtPlayerLevel <= PlayerSave.User.Level);
    }
}
