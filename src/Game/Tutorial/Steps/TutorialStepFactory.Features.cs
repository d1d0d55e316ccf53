using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

// The steps of which features build their sequences. All features share them, so they count only while they are next in one.
public static partial class TutorialStepFactory
{
    private static SequentialTutorial Sequence => TutorialController.Instance.SequentialTutorial;

    private static TutorialStepBase? Features(TutorialIndex index)
    {
        return index switch
        {
            FeatureIcon or ChallengeOnStrip or AlbumAtHome => new FeatureIconStep { IsRecorded = false, When = IsNext },
            FeaturePurpose or FeaturePopupMore or ChallengeTasks or WeekPrizes or AlbumPurpose => new FeatureSpeechStep
            {
                IsRecorded = false,
                When = IsNext,
            },
            FeatureReward => new RewardsAreaStep(IsOfFeature) { IsRecorded = false, When = IsNext },
            FeatureItem => new SelectionStep(FindItemOfFeature) { IsRecorded = false, When = IsNext },
            FeatureItemInfo => new StripButtonStep(FindItemOfFeature, strip => strip.InfoButton, GuideKind.Hand)
            {
                IsRecorded = false,
                When = IsNext,
            },
            FeaturePlayButton or FeatureChoice or FeaturePopupPart or FeatureOpenOne or WeekInfoButton => new FeaturePopupStep(
                GuideKind.Hand
            )
            {
                IsRecorded = false,
                When = IsNext,
            },
            FeatureInfoButton or ChallengeInfoButton => new FeaturePopupStep(GuideKind.ArrowFromAbove)
            {
                IsRecorded = false,
                When = IsNext,
            },
            AlbumInfoButton => new FeaturePopupStep(GuideKind.ArrowFromBelow) { IsRecorded = false, When = IsNext },
            _ => null,
        };

        bool IsNext() => Sequence.IsNext((TutorialIndex)index);
    }

    private static bool IsOfFeature(int setID) =>
        (Sequence.Feature as IBoardItemHandler)?.GetBoardItemDictionary().ContainsKey(setID) == true;

    private static ItemController? FindItemOfFeature() =>
        Board.Items.FirstOrDefault(item => IsOfFeature(item.Entity.SetID) && !item.Entity.IsInactiveItem());
}
