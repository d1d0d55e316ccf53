namespace VevazAzovaz.Tutorial;

// The steps of which features build their sequences. All features share them, so they count only while they are next in one.
public static partial class TutorialStepFactory
{
    private static SequentialTutorial Sequence => TutorialController.Instance.SequentialTutorial;

    private static TutorialStepBase? Features(int index)
    {
        return index switch
        {
            1001 or 2001 or 3001 => new FeatureIconStep { IsRecorded = false, When = IsNext },
            1002 or 1010 or 2002 or 2100 or 3002 => new FeatureSpeechStep { IsRecorded = false, When = IsNext },
            1004 => new RewardsAreaStep(IsOfFeature) { IsRecorded = false, When = IsNext },
            1005 => new SelectionStep(FindItemOfFeature) { IsRecorded = false, When = IsNext },
            1006 => new StripButtonStep(FindItemOfFeature, strip => strip.InfoButton, GuideKind.Hand) { IsRecorded = false, When = IsNext },
            1003 or 1007 or 1009 or 1011 or 2101 => new FeaturePopupStep(GuideKind.Hand) { IsRecorded = false, When = IsNext },
            1008 or 2003 => new FeaturePopupStep(GuideKind.ArrowFromAbove) { IsRecorded = false, When = IsNext },
            3003 => new FeaturePopupStep(GuideKind.ArrowFromBelow) { IsRecorded = false, When = IsNext },
            _ => null,
        };

        bool IsNext() => Sequence.IsNext((TutorialIndex)index);
    }

    private static bool IsOfFeature(int setID) =>
        (Sequence.Feature as IBoardItemHandler)?.GetBoardItemDictionary().ContainsKey(setID) == true;

    private static ItemController? FindItemOfFeature() =>
        Board.Items.FirstOrDefault(item => IsOfFeature(item.Entity.SetID) && !item.Entity.IsInactiveItem());
}
