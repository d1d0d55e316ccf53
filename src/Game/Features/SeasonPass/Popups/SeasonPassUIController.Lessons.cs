namespace RibbonRoom;

// At first the heroine explains the track: the present that waits, the bar, and the side of the pass.
public sealed partial class SeasonPassUIController
{
    private static readonly TutorialIndex[] TrackLessons =
    [
        TutorialIndex.SeasonFirstPresent,
        TutorialIndex.SeasonPoints,
        TutorialIndex.SeasonPass,
    ];

    public bool IsReadyForLessons { get; private set; }

    /// <summary>The first present, for as long as it waits.</summary>
    internal Node? FreePresent => _rows[0].FreeClaimableController.ClaimButton.Node;

    internal Node? PaidPresent => Record.IsPaid ? null : _rows[0].PaidClaimableController?.Node;

    internal void OnClaimed(SeasonPassPhaseData phase)
    {
        if (phase.PhaseID == SeasonPassItemEntity.FreePhaseID)
            Lessons.Finish(TutorialIndex.SeasonFirstPresent);
    }

    private static IEnumerable<TutorialIndex> PendingLessons() => TrackLessons.Where(Lessons.IsPending);

    private void StartLessons()
    {
        IsReadyForLessons = true;
        if (Record.IsPhaseItemClaimed(SeasonPassItemEntity.FreePhaseID, withPass: false))
            Lessons.Skip(TutorialIndex.SeasonFirstPresent);
        if (PendingLessons().FirstOrDefault() is var first and not TutorialIndex.None)
            Lessons.Start(first);
    }

    /// <summary>Whoever leaves knows her way. Only a crash brings the rest up again.</summary>
    private static void EndLessons()
    {
        if (TutorialController.Instance.ActiveIndex is var open && TrackLessons.Contains(open))
            Lessons.Finish(open);
        PendingLessons().ToList().ForEach(Lessons.Skip);
    }
}
