namespace Workbench;

// Lets the simulated player take part in events outside the main board.
public sealed partial class SimulatedPlayer
{
    private const int MinEnergyToPlayBoardWeek = 15,
        MaxTapsOnHatsAndTiles = 40,
        MaxRewardClaimAttempts = 8;

    private const float MaxBoardLoadingSeconds = 30,
        MaxEventAnimationSeconds = 15;

    /// <summary>Opens the board week from the home screen and spends its energy.</summary>
    public void PlayBoardWeek(double maxMinutes)
    {
        if (!TryOpenBoardWeek())
            return;
        _game.RunUntil(
            () => BoardSceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true },
            MaxBoardLoadingSeconds
        );
        var startTime = _game.PlayedSeconds;
        PlayerLevelLog.IsPlayerInBoardWeek = true;
        PlayUntil(() => HasStoppedForToday || Board.EventEntity == null || _game.PlayedSeconds - startTime > maxMinutes * 60);
        PlayerLevelLog.IsPlayerInBoardWeek = false;
        ResumeAfterBoardWeek();
    }

    /// <summary>The time in the board week doesn't count as time without progress.</summary>
    private void ResumeAfterBoardWeek()
    {
        HasStoppedForToday = false;
        _lastProgressTime = _game.PlayedSeconds;
    }

    /// <summary>Opens the board week if the player can make progress in it.</summary>
    private bool TryOpenBoardWeek()
    {
        var boardWeekHandler = CurrentGame.Features!.BoardWeekHandler;
        if (_game.ScreenName != "home" || _game.PopupName != "none" || PopupMoves.IsInTutorial || !boardWeekHandler.IsEventPlayable())
            return false;
        var eventRun = boardWeekHandler.ShownOrRunningWeekEntity;
        if (eventRun == null || eventRun.IsAllLevelsCompleted)
            return false;
        var weekConfig = boardWeekHandler.FindWeekConfig(eventRun.Index);
        if (weekConfig == null || GetEnergyWhenBoardOpens(eventRun, weekConfig) < MinEnergyToPlayBoardWeek)
            return false;
        if (!_pointer.TapIfVisible("BoardWeekHomeIcon/Button"))
            return false;
        _pointer.Wait(SimulatedPointer.SecondsToReadScreen);
        return _pointer.TapIfVisible("BoardWeekPopup/PlayButton");
    }

    private static long GetEnergyWhenBoardOpens(BoardWeekEntity eventRun, BoardWeekConfig weekConfig)
    {
        // The game adds the energy that was refilled meanwhile only when the board opens.
        var refilledEnergy =
            (DateUtils.GetCurrentUnixMilliseconds() - eventRun.NextEnergyUpdatesAt) / weekConfig.GetEnergyRefillIntervalMs();
        return eventRun.SpecialEnergy + refilledEnergy;
    }

    /// <summary>Claims the rewards of today's challenge before the play session ends.</summary>
    public void ClaimDailyChallengeRewards()
    {
        for (var round = 0; round < MaxRewardClaimAttempts && HasUnclaimedDailyChallengeReward(); round++)
        {
            OpenDailyChallengePopup();
            TapDailyChallengeClaimButtons();
            // Returns only when the board can be played, so this closes everything that the rewards have opened.
            PlayUntil(() => true);
        }
    }

    private static bool HasUnclaimedDailyChallengeReward()
    {
        var day = CurrentGame.Features!.GetHandler<DailyChallengeManager>()?.CurrentDayHandler;
        return day is { IsActive: true }
            && day.SavedDay.TaskEntityList.Exists(task => task.TaskState == DailyChallengeTaskState.ReadyToClaim);
    }

    private void OpenDailyChallengePopup()
    {
        for (var swipe = 0; swipe < MaxRewardClaimAttempts && _pointer.CanPlayOnBoard && HasUnclaimedDailyChallengeReward(); swipe++)
        {
            var icon = CurrentGame.TaskStrip!.Node.GetComponentInChildren<DailyChallengeTaskStripIcon>();
            if (icon != null)
                _pointer.TapOrScrollToButton(icon.Button.Node, SimulatedPointer.SecondsToReadScreen);
        }
    }

    private void TapDailyChallengeClaimButtons()
    {
        // The last claimed reward may still fly in front of the next button, so a tap can miss.
        var missedTaps = 0;
        while (missedTaps < 3 && _game.PopupName == nameof(DailyChallengeDayPopup))
        {
            var hasTapped = _pointer.TapIfVisible("BigRewardClaimButton", "DailyChallengeTaskRow/ClaimButton");
            missedTaps = hasTapped ? 0 : missedTaps + 1;
            _pointer.Wait(SimulatedPointer.SecondsToReadScreen);
        }
    }
}
