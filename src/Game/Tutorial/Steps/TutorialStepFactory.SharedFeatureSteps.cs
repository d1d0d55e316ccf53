using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// The steps that features use in their tutorials. All features share them, so a step can open only while it is next in a running sequence.
public static partial class TutorialStepFactory
{
    private static FeatureTutorialSequence FeatureTutorialSequence => TutorialController.Instance.FeatureTutorialSequence;

    private static TutorialStepBase? CreateFeatureStep(TutorialStepId stepId)
    {
        return stepId switch
        {
            FeatureIcon or ChallengeOnStrip or AlbumAtHome => new FeatureIconTutorialStep
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            FeaturePurpose or FeaturePopupMore or ChallengeTasks or WeekPrizes or AlbumPurpose => new FeatureSpeechTutorialStep
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            FeatureReward => new RewardsAreaTutorialStep(IsItemOfFeatureInTutorial) { SavesCompletion = false, OpenCondition = IsNext },
            FeatureItem => new SelectItemTutorialStep(FindItemOfFeatureInTutorial) { SavesCompletion = false, OpenCondition = IsNext },
            FeatureItemInfo => new SelectedItemButtonTutorialStep(
                FindItemOfFeatureInTutorial,
                strip => strip.InfoButton,
                TutorialHandOrArrow.Hand
            )
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            FeaturePlayButton or FeatureChoice or FeaturePopupPart or FeatureOpenOne or WeekInfoButton => new FeaturePopupTutorialStep(
                TutorialHandOrArrow.Hand
            )
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            FeatureInfoButton or ChallengeInfoButton => new FeaturePopupTutorialStep(TutorialHandOrArrow.ArrowFromAbove)
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            AlbumInfoButton => new FeaturePopupTutorialStep(TutorialHandOrArrow.ArrowFromBelow)
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            _ => null,
        };

        bool IsNext() => FeatureTutorialSequence.IsNextStep(stepId);
    }

    private static bool IsItemOfFeatureInTutorial(int itemSetId) =>
        (FeatureTutorialSequence.Feature as IFeatureWithItemSets)?.GetItemSetsById().ContainsKey(itemSetId) == true;

    private static ItemController? FindItemOfFeatureInTutorial() =>
        Board.Items.FirstOrDefault(item => IsItemOfFeatureInTutorial(item.Entity.SetID) && !item.Entity.IsInJellyOrBubbleOrBox());
}
