/*
 * Runs the tutorial steps that belong to the track popup. They are requested once the opening
 * animation is over, and closing the popup may complete those that remain.
 */
namespace RibbonRoom;

public sealed partial class SeasonPassTrackPopup
{
    private static readonly TutorialStepId[] TutorialStepsInTrackPopup =
    [
        TutorialStepId.SeasonFirstPresent,
        TutorialStepId.SeasonPoints,
        TutorialStepId.SeasonPass,
    ];

    public bool IsReadyForTutorials { get; private set; }

    internal Node? FirstFreeRewardButton => _rowsByPhaseNumber[0].FreeRewardTile.ClaimButton.Node;

    internal Node? FirstPaidRewardNode => SavedSeasonProgress.IsPaid ? null : _rowsByPhaseNumber[0].PaidRewardTile?.Node;

    internal void OnRewardClaimed(SeasonTrackPhaseConfig phase)
    {
        if (phase.PhaseID == SavedSeasonEntity.FreePhaseId)
            Tutorials.NotifyOfStepActionDone(TutorialStepId.SeasonFirstPresent);
    }

    private static IEnumerable<TutorialStepId> GetPendingTutorials() => TutorialStepsInTrackPopup.Where(Tutorials.IsStepPending);

    private void StartTutorials()
    {
        IsReadyForTutorials = true;
        // The reward may have been claimed while the animation was running, so its step is
        // completed before the first pending one is chosen.
        if (SavedSeasonProgress.IsRewardClaimed(SavedSeasonEntity.FreePhaseId, isPaidPassReward: false))
            Tutorials.MarkStepCompleted(TutorialStepId.SeasonFirstPresent);
        var firstTutorial = GetPendingTutorials().FirstOrDefault();
        if (firstTutorial != TutorialStepId.None)
            Tutorials.RequestStep(firstTutorial);
    }

    /// <summary>Marks all tutorial steps of this popup as completed when the player closes it.</summary>
    private static void EndTutorials()
    {
        var activeTutorial = Tutorials.ActiveStepId;
        if (TutorialStepsInTrackPopup.Contains(activeTutorial))
            Tutorials.NotifyOfStepActionDone(activeTutorial);
        // The pending steps are copied to a list first, because the query is evaluated lazily and
        // marking steps changes its result.
        GetPendingTutorials().ToList().ForEach(Tutorials.MarkStepCompleted);
    }
}
