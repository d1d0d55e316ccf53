/*
 * Builds the steps that explain a feature, its items and its popups, using one set of step ids for
 * different features. CreateFeatureStep groups ids that need the same kind of step, yet IsNext
 * captures the requested id, so ids from one arm still open at their own turn. The reward and item
 * steps take their content from FeatureSequence.Feature through IsItemOfFeature and
 * FindItemOfFeature. None of these steps saves its completion.
 */
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// The steps that features use in their tutorials. All features share them, so a step can open only while it is next in a running sequence.
public static partial class TutorialStepFactory
{
    /// <summary>
    /// Fetched from the controller at each use, so a condition stored in a step asks the sequence
    /// that is current when it runs.
    /// </summary>
    private static FeatureTutorialSequence FeatureSequence => TutorialController.Instance.FeatureTutorialSequence;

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
            FeatureReward => new RewardsAreaTutorialStep(IsItemOfFeature) { SavesCompletion = false, OpenCondition = IsNext },
            FeatureItem => new SelectItemTutorialStep(FindItemOfFeature) { SavesCompletion = false, OpenCondition = IsNext },
            FeatureItemInfo => new InfoPanelButtonTutorialStep(FindItemOfFeature, strip => strip.InfoButton, TutorialPointerKind.Hand)
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            FeaturePlayButton or FeatureChoice or FeaturePopupPart or FeatureOpenOne or WeekInfoButton => new FeaturePopupTutorialStep(
                TutorialPointerKind.Hand
            )
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            FeatureInfoButton or ChallengeInfoButton => new FeaturePopupTutorialStep(TutorialPointerKind.ArrowFromAbove)
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            AlbumInfoButton => new FeaturePopupTutorialStep(TutorialPointerKind.ArrowFromBelow)
            {
                SavesCompletion = false,
                OpenCondition = IsNext,
            },
            _ => null,
        };

        bool IsNext() => FeatureSequence.IsNextStep(stepId);
    }

    /// <summary>
    /// A missing feature, or one without item sets, makes the cast give null. The comparison with
    /// true then turns that into false.
    /// </summary>
    private static bool IsItemOfFeature(int setID) =>
        (FeatureSequence.Feature as IFeatureWithItemSets)?.GetItemSetsById().ContainsKey(setID) == true;

    /// <summary>
    /// Takes the first match in Board.Items and skips items that are still in jelly, a bubble or a
    /// box. The result is null if the feature has no free item on the board.
    /// </summary>
    private static ItemController? FindItemOfFeature() =>
        Board.Items.FirstOrDefault(item => IsItemOfFeature(item.Entity.SetID) && !item.Entity.IsInJellyOrBubbleOrBox());
}
