using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// The steps that features use in their tutorials. All features share them, so a step can open only while it is next in a running sequence.
public static partial class TutorialStepFactory
{
    private static TutorialSequence Sequence => TutorialController.Instance.TutorialSequence;

    private static TutorialStepBase? CreateFeatureStep(TutorialStepId stepId)
    {
        return stepId switch
        {
            FeatureIcon or ChallengeOnStrip or AlbumAtHome => new FeatureIconStep { SavesCompletion = false, OpenCondition = IsNext },
            FeaturePurpose or FeaturePopupMore or ChallengeTasks or WeekPrizes or AlbumPurpose => new FeatureSpeechStep
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            FeatureReward => new RewardsAreaStep(IsItemOfFeature) { SavesCompletion = false, OpenCondition = IsNext },
            FeatureItem => new SelectItemStep(FindItemOfFeature) { SavesCompletion = false, OpenCondition = IsNext },
            FeatureItemInfo => new InfoPanelButtonStep(FindItemOfFeature, strip => strip.InfoButton, PointerKind.Hand)
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            FeaturePlayButton or FeatureChoice or FeaturePopupPart or FeatureOpenOne or WeekInfoButton => new FeaturePopupStep(
                PointerKind.Hand
            )
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            FeatureInfoButton or ChallengeInfoButton => new FeaturePopupStep(PointerKind.ArrowFromAbove)
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            AlbumInfoButton => new FeaturePopupStep(PointerKind.ArrowFromBelow) { SavesCompletion = false, OpenCondition = IsNext },
            _ => null,
        };

        bool IsNext() => Sequence.IsNextStep(stepId);
    }

    private static bool IsItemOfFeature(int setID) => (Sequence.Feature as IItemSetHandler)?.GetItemSetsById().ContainsKey(setID) == true;

    private static ItemController? FindItemOfFeature() =>
        Board.Items.FirstOrDefault(item => IsItemOfFeature(item.Entity.SetID) && !item.Entity.IsInJellyBubbleOrBox());
}
