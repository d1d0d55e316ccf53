namespace RibbonRoom;

// Yesterday's challenge stays open while the player still uses it.
public sealed partial class DailyChallengeManager
{
    /// <summary>
    /// True if the board or the popup of yesterday's challenge is open, or the player has claimed its rewards on the home screen and has
    /// not opened the board since.
    /// </summary>
    private bool IsPlayerStillUsingYesterdaysChallenge
    {
        get
        {
            if (_yesterdaysChallenge == null)
                return false;
            if (_yesterdaysChallenge.HasRewardsNotYetSeenOnBoard)
                return true;
            if (CurrentGame.IsEventBoardScreenSelected)
                return false;
            return CurrentGame.IsBoardShown || PopupManager.FindActivePopup<DailyChallengeDayPopup>()?.Day == _yesterdaysChallenge;
        }
    }

    /// <summary>Keeps the current challenge as yesterday's challenge if the player still uses it. Otherwise, the challenge ends.</summary>
    private void TurnCurrentChallengeIntoYesterdays(long newDayStartMs)
    {
        EndYesterdaysChallenge();
        if (Tutorials.FeatureInTutorial is DailyChallengeDayHandler or DailyChallengeWeekHandler)
            Tutorials.CancelFeatureTutorial();
        _yesterdaysChallenge = CurrentDayHandler;
        CurrentDayHandler = null;
        // The same challenge may start again today. Ending yesterday's challenge removes its items, so it must end first.
        var returnsToday = _yesterdaysChallenge != null && _yesterdaysChallenge.ID == FindDayConfig(newDayStartMs)?.ConceptID;
        if (returnsToday || !IsPlayerStillUsingYesterdaysChallenge)
            EndYesterdaysChallenge();
    }

    private void EndYesterdaysChallenge()
    {
        _yesterdaysChallenge?.EndDay();
        _yesterdaysChallenge = null;
    }
}
