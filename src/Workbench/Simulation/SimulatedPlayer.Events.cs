namespace Workbench;

// What is played in other places than the main board.
public sealed partial class SimulatedPlayer
{
    private const int MinBoardWeekEnergy = 15,
        MaxEventTaps = 40,
        MaxSwipes = 8;

    private const float MaxLoadingSeconds = 30,
        MaxEventAnimationSeconds = 15;

    private bool _isInBoardWeek;

    /// <summary>Spends the energy of the board week, from home.</summary>
    public void PlayBoardWeek(double maxMinutes)
    {
        var weeks = CurrentGame.Features!.BoardWeekHandler;
        if (game.ScreenName != "home" || game.PopupName != "none" || IsInTutorial || !weeks.IsEventPlayable())
            return;
        // What has grown since her last visit is counted as its board opens.
        if (
            weeks.CurrentEventRun is not { IsAllLevelsCompleted: false } turn
            || weeks.FindWeek(turn.Index) is not { } week
            || turn.SpecialEnergy + (DateUtils.GetCurrentMilliseconds() - turn.NextEnergyUpdatesAt) / week.GetEnergyRefillIntervalMs()
                < MinBoardWeekEnergy
        )
            return;
        if (!TapIfVisible("BoardWeekHomeIcon/Button"))
            return;
        Wait(SecondsToRead);
        if (!TapIfVisible("BoardWeekPopup/PlayButton"))
            return;
        game.RunUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true }, MaxLoadingSeconds);
        var start = game.PlayedSeconds;
        _isInBoardWeek = LevelLog.IsInBoardWeek = true;
        PlayUntil(() => HasStoppedForToday || Board.EventEntity == null || game.PlayedSeconds - start > maxMinutes * 60);
        _isInBoardWeek = LevelLog.IsInBoardWeek = HasStoppedForToday = false;
        // The main board stood still meanwhile, and so it should.
        _lastProgressTime = game.PlayedSeconds;
    }

    /// <summary>Takes what the day's challenge owes her, before she leaves.</summary>
    public void ClaimChallengeRewards()
    {
        bool IsOwed() =>
            CurrentGame.Features!.GetHandler<DailyChallengeManager>()?.CurrentDay is { IsActive: true } day
            && day.Entity.TaskEntityList.Exists(task => task.TaskState == DailyChallengeTaskState.ReadyToClaim);
        // A job's prize has a show of its own, after which she looks again for what is left.
        for (var tries = 0; tries < MaxSwipes && IsOwed(); tries++)
        {
            for (var i = 0; i < MaxSwipes && CanPlayBoard && IsOwed(); i++)
                if (Board.TaskStripController.Node.GetComponentInChildren<DailyChallengeBoardIcon>() is { } icon)
                    TapOnTaskStrip(icon.Button.Node, SecondsToRead);
            // What was just claimed flies over the next button.
            for (var misses = 0; misses < 3 && game.PopupName == nameof(DailyChallengeDayPopup); Wait(SecondsToRead))
                misses = TapIfVisible("BigRewardClaimButton", "DailyChallengeTaskRow/ClaimButton") ? 0 : misses + 1;
            PlayUntil(() => true);
        }
    }

    /// <summary>Looks under hats and behind walls as long as she has something to do it with.</summary>
    private bool TryPlayHatTrickOrGuessWho()
    {
        var taps = 0;
        while (
            taps < MaxEventTaps
            && PopupManager.FindTopLayerPopup<BasePopup>() is EnergyEventMainPopup { Handler: IEventCurrencyHandler purse } popup
            && purse.HasEventCurrency()
            && !IsInTutorial
        )
        {
            var places = popup
                .Node.GetComponentsInChildren<HatTrickHatView>(activeOnly: true)
                .Select(hat => hat.ClickButton.Node)
                .Concat(
                    popup
                        .Node.GetComponentsInChildren<GuessWhoTileView>(activeOnly: true)
                        .Where(tile => !tile.Cell.IsDestroyed)
                        .Select(tile => tile.ClickButton.Node)
                )
                .Where(place => place.IsActiveInTree && Pointer.HitTest(GetScreenPosition(place))?.IsSelfOrDescendantOf(place) == true)
                .ToList();
            if (places.Count == 0 && !TapIfVisible(PreferredButtons))
                break;
            if (places.Count > 0)
                Tap(GetScreenPosition(places[taps * 7 % places.Count]), SecondsToRead);
            taps++;
            for (var due = game.PlayedSeconds + MaxEventAnimationSeconds; !game.AcceptsInput && game.PlayedSeconds < due; )
                Wait(SecondsBetweenTaps);
        }
        return taps > 0;
    }
}
