/*
 * Builds the tutorial steps that features have in common and finds the rewards and board items
 * that some of them point at. CreateStep reaches CreateFeatureStep after the other step groups of
 * this class and before it asks the features themselves. The two item look-ups are handed to the
 * steps as methods, not as results, so they ask which feature is being taught whenever a step
 * calls them.
 */
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// The steps that features use in their tutorials. All features share them, so a step can open only while it is next in a running sequence.
public static partial class TutorialStepFactory
{
    private static FeatureTutorialSequence FeatureTutorialSequence => TutorialController.Instance.FeatureTutorialSequence;

    /// <summary>
    /// Null passes the id on to the features. An id listed here never gets that far, so a feature
    /// cannot supply its own version of it.
    /// </summary>
    private static TutorialStepBase? CreateFeatureStep(TutorialStepId stepId) =>
        stepId switch
        {
            FeatureIcon or AlbumAtHome => new FeatureIconTutorialStep { IsFeatureStep = true },
            ChallengeOnStrip => new FeatureIconTutorialStep { IsFeatureStep = true, AllowsShortTasks = false },
            FeaturePurpose or FeaturePopupMore or AlbumPurpose => new FeatureSpeechTutorialStep { IsFeatureStep = true },
            ChallengeTasks or WeekPrizes => new FeatureSpeechTutorialStep { IsFeatureStep = true, AllowsShortTasks = false },
            FeatureReward => new RewardsAreaTutorialStep(IsItemOfFeatureInTutorial) { IsFeatureStep = true },
            FeatureItem => new SelectItemTutorialStep(FindItemOfFeatureInTutorial) { IsFeatureStep = true },
            FeatureItemInfo => new SelectedItemButtonTutorialStep(
                FindItemOfFeatureInTutorial,
                strip => strip.InfoButton,
                TutorialHandOrArrow.Hand
            )
            {
                IsFeatureStep = true,
            },
            FeaturePlayButton or FeatureChoice or FeaturePopupPart or FeatureOpenOne => new FeaturePopupTutorialStep(
                TutorialHandOrArrow.Hand
            )
            {
                IsFeatureStep = true,
            },
            WeekInfoButton => new FeaturePopupTutorialStep(TutorialHandOrArrow.Hand) { IsFeatureStep = true, AllowsShortTasks = false },
            ChallengeInfoButton => new FeaturePopupTutorialStep(TutorialHandOrArrow.ArrowFromAbove)
            {
                IsFeatureStep = true,
                AllowsShortTasks = false,
            },
            FeatureInfoButton => new FeaturePopupTutorialStep(TutorialHandOrArrow.ArrowFromAbove) { IsFeatureStep = true },
            AlbumInfoButton => new FeaturePopupTutorialStep(TutorialHandOrArrow.ArrowFromBelow) { IsFeatureStep = true },
            _ => null,
        };

    /// <summary>
    /// Without a running feature, or with one that has no item sets, the cast gives null, and
    /// comparing with true turns that into false.
    /// </summary>
    private static bool IsItemOfFeatureInTutorial(int itemSetId) =>
        (FeatureTutorialSequence.Feature as IFeatureWithItemSets)?.GetItemSetsById().ContainsKey(itemSetId) == true;

    /// <summary>
    /// Needs a shown board. Takes the first match in the order of the board's items, or null if all
    /// matches are in jelly, a bubble or a box.
    /// </summary>
    private static ItemController? FindItemOfFeatureInTutorial() =>
        Board.Items.FirstOrDefault(item => IsItemOfFeatureInTutorial(item.Entity.SetID) && !item.Entity.IsInJellyOrBubbleOrBox());
}
