namespace Workbench;

// What is played in other places than the main board.
public sealed partial class SimulatedPlayer
{
    private const int MinBoardWeekEnergy = 15,
        MaxEventTaps = 40,
        MaxSwipes = 8;

    private const float MaxLoadingSeconds = 30,
        MaxEventAnimationSeconds = 15;

    /// <summary>Spends the energy of the board week, from home.</summary>
    public void PlayBoardWeek(double maxMinutes)
    {
        var weeks = CurrentGame.Features!.BoardWeekHandler;
        if (game.ScreenName != "home" || game.PopupName != "none" || IsInTutorial || !weeks.IsEventPlayable())
            return;
        var eventRun = weeks.CurrentEventRun;
        if (eventRun == null || eventRun.IsAllLevelsCompleted)
            return;
        var week = weeks.FindWeek(eventRun.Index);
        if (week == null)
            return;
        // What has grown since her last visit is counted as its board opens.
        var refilledEnergy = (DateUtils.GetCurrentMilliseconds() - eventRun.NextEnergyUpdatesAt) / week.GetEnergyRefillIntervalMs();
        if (eventRun.SpecialEnergy + refilledEnergy < MinBoardWeekEnergy)
            return;
        if (!TapIfVisible("BoardWeekHomeIcon/Button"))
            return;
        Wait(SecondsToRead);
        if (!TapIfVisible("BoardWeekPopup/PlayButton"))
            return;
        game.RunUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true }, MaxLoadingSeconds);
        var startTime = game.PlayedSeconds;
        LevelLog.IsInBoardWeek = true;
        PlayUntil(() => HasStoppedForToday || Board.EventEntity == null || game.PlayedSeconds - startTime > maxMinutes * 60);
        HasStoppedForToday = false;
        LevelLog.IsInBoardWeek = false;
        // The main board stood still meanwhile, and so it should.
        _lastProgressTime = game.PlayedSeconds;
    }

    /// <summary>Takes what the day's challenge owes her, before she leaves.</summary>
    public void ClaimChallengeRewards()
    {
        // A job's prize has a show of its own, after which she looks again for what is left.
        for (var round = 0; round < MaxSwipes && HasUnclaimedChallengeReward(); round++)
        {
            OpenChallengePopup();
            ClaimRewardsInChallengePopup();
            PlayUntil(() => true);
        }
    }

    private static bool HasUnclaimedChallengeReward()
    {
        var day = CurrentGame.Features!.GetHandler<DailyChallengeManager>()?.CurrentDay;
        return day is { IsActive: true }
            && day.Entity.TaskEntityList.Exists(task => task.TaskState == DailyChallengeTaskState.ReadyToClaim);
    }

    private void OpenChallengePopup()
    {
        for (var swipe = 0; swipe < MaxSwipes && CanPlayBoard && HasUnclaimedChallengeReward(); swipe++)
        {
            var icon = Board.TaskStripController.Node.GetComponentInChildren<DailyChallengeBoardIcon>();
            if (icon != null)
                TapOnTaskStrip(icon.Button.Node, SecondsToRead);
        }
    }

    private void ClaimRewardsInChallengePopup()
    {
        // What was just claimed flies over the next button.
        var missedTaps = 0;
        while (missedTaps < 3 && game.PopupName == nameof(DailyChallengeDayPopup))
        {
            var hasTapped = TapIfVisible("BigRewardClaimButton", "DailyChallengeTaskRow/ClaimButton");
            missedTaps = hasTapped ? 0 : missedTaps + 1;
            Wait(SecondsToRead);
        }
    }

    /// <summary>Looks under hats and behind walls as long as she has something to do it with.</summary>
    private bool TryPlayHatTrickOrGuessWho()
    {
        var tapCount = 0;
        while (tapCount < MaxEventTaps && !IsInTutorial)
        {
            var popup = PopupManager.FindTopLayerPopup<BasePopup>() as EnergyEventMainPopup;
            if (popup?.Handler is not IEventCurrencyHandler currencyHandler || !currencyHandler.HasEventCurrency())
                break;
            var hatsAndTiles = GetReachableHatsAndTiles(popup);
            if (hatsAndTiles.Count > 0)
                Tap(GetScreenPosition(hatsAndTiles[tapCount * 7 % hatsAndTiles.Count]), SecondsToRead);
            else if (!TapIfVisible(PreferredButtons))
                break;
            tapCount++;
            WaitForInput(MaxEventAnimationSeconds);
        }
        return tapCount > 0;
    }

    private static List<Node> GetReachableHatsAndTiles(EnergyEventMainPopup popup)
    {
        var hats = popup.Node.GetComponentsInChildren<HatTrickHatView>(activeOnly: true);
        var tiles = popup.Node.GetComponentsInChildren<GuessWhoTileView>(activeOnly: true).Where(tile => !tile.Cell.IsDestroyed);
        var buttons = hats.Select(hat => hat.ClickButton.Node).Concat(tiles.Select(tile => tile.ClickButton.Node));
        return [.. buttons.Where(button => button.IsActiveInTree && HeadlessEngine.CanPointerReach(button))];
    }
}
