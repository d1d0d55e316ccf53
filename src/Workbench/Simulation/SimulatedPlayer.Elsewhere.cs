namespace Workbench;

// What is played in other places than the main board.
public sealed partial class SimulatedPlayer
{
    private const int EnergyWorthAVisit = 15,
        MostShowTaps = 40,
        MostSwipes = 8;

    private const float LongestCurtain = 30,
        LongestTrick = 15;

    private bool _isInBoardWeek;

    /// <summary>Spends the energy of the board week, from home.</summary>
    public void VisitBoardWeek(double longestMinutes)
    {
        var weeks = CurrentGame.Features!.BoardWeekHandler;
        if (game.ScreenName != "home" || game.PopupName != "none" || IsInLesson || !weeks.IsEventPlayable())
            return;
        // What has grown since her last visit is counted as its board opens.
        if (
            weeks.CurrentTurn is not { IsAllLevelsCompleted: false } turn
            || weeks.Find(turn.Index) is not { } week
            || turn.SpecialEnergy + (DateUtils.CurrentMillisecond() - turn.NextEnergyUpdatesAt) / week.GetEnergyUpdateNextMs()
                < EnergyWorthAVisit
        )
            return;
        if (!TapIfVisible("BoardWeekMetaButtonController/ButtonComponent"))
            return;
        Wait(SecondsToRead);
        if (!TapIfVisible("BoardWeekPopup/PlayButton"))
            return;
        game.StepUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true }, LongestCurtain);
        var start = game.PlayedSeconds;
        _isInBoardWeek = Diary.IsInBoardWeek = true;
        PlayUntil(() => IsTired || Board.EventEntity == null || game.PlayedSeconds - start > longestMinutes * 60);
        _isInBoardWeek = Diary.IsInBoardWeek = IsTired = false;
        // The main board stood still meanwhile, and so it should.
        _lastProgress = game.PlayedSeconds;
    }

    /// <summary>Takes what the day's challenge owes her, before she leaves.</summary>
    public void ClaimChallenge()
    {
        bool IsOwed() =>
            CurrentGame.Features!.GetHandler<DailyChallengeHandlerManager>()?.Day is { IsActive: true } day
            && day.Entity.TaskEntityList.Exists(task => task.TaskState == DailyChallengeTaskState.ReadyToClaim);
        // A job's prize has a show of its own, after which she looks again for what is left.
        for (var tries = 0; tries < MostSwipes && IsOwed(); tries++)
        {
            for (var i = 0; i < MostSwipes && IsAtBoard && IsOwed(); i++)
                if (Board.BoardScrollableAreaController.Node.GetInChildren<DailyChallengeBoardIcon>() is { } icon)
                    TapOnStrip(icon.Button.Node, SecondsToRead);
            // What was just claimed flies over the next button.
            for (var misses = 0; misses < 3 && game.PopupName == nameof(DailyChallengeDayPopup); Wait(SecondsToRead))
                misses = TapIfVisible("BigRewardClaimButton", "DailyChallengeTaskItem/ClaimButton") ? 0 : misses + 1;
            PlayUntil(() => true);
        }
    }

    /// <summary>Looks under hats and behind walls as long as she has something to do it with.</summary>
    private bool PlayShow()
    {
        var taps = 0;
        while (
            taps < MostShowTaps
            && PopupManager.GetLastActivePopup<BasePopup>() is EnergyEventMainPopup { Handler: IEventCurrencyHandler purse } popup
            && purse.HaveEventCurrency()
            && !IsInLesson
        )
        {
            var places = popup
                .Node.GetAllInChildren<HatTrickHatContainer>(activeOnly: true)
                .Select(hat => hat.ClickButton.Node)
                .Concat(
                    popup
                        .Node.GetAllInChildren<GuessWhoTileCellView>(activeOnly: true)
                        .Where(tile => !tile.Cell.IsDestroyed)
                        .Select(tile => tile.ClickButton.Node)
                )
                .Where(place => place.IsActiveInTree && Pointer.HitTest(PlaceOf(place))?.IsWithin(place) == true)
                .ToList();
            if (places.Count == 0 && !TapIfVisible(Offers))
                break;
            if (places.Count > 0)
                Tap(PlaceOf(places[taps * 7 % places.Count]), SecondsToRead);
            taps++;
            for (var due = game.PlayedSeconds + LongestTrick; !game.TakesInput && game.PlayedSeconds < due; )
                Wait(SecondsBetweenTaps);
        }
        return taps > 0;
    }
}
