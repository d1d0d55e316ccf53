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
        game.RunUntil(
            () => BoardSceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true },
            MaxBoardLoadingSeconds
        );
        var startTime = game.PlayedSeconds;
        PlayerLevelLog.IsPlayerInBoardWeek = true;
        PlayUntil(() => HasStoppedForToday || Board.EventEntity == null || game.PlayedSeconds - startTime > maxMinutes * 60);
        PlayerLevelLog.IsPlayerInBoardWeek = false;
        ResumeAfterBoardWeek();
    }

    /// <summary>The time in the board week doesn't count as time without progress.</summary>
    private void ResumeAfterBoardWeek()
    {
        HasStoppedForToday = false;
        _lastProgressTime = game.PlayedSeconds;
    }

    /// <summary>Opens the board week if the player can make progress in it.</summary>
    private bool TryOpenBoardWeek()
    {
        var boardWeekHandler = CurrentGame.Features!.BoardWeekHandler;
        if (game.ScreenName != "home" || game.PopupName != "none" || IsInTutorial || !boardWeekHandler.IsEventPlayable())
            return false;
        var eventRun = boardWeekHandler.ShownOrRunningWeekEntity;
        if (eventRun == null || eventRun.IsAllLevelsCompleted)
            return false;
        var weekConfig = boardWeekHandler.FindWeekConfig(eventRun.Index);
        if (weekConfig == null || GetEnergyWhenBoardOpens(eventRun, weekConfig) < MinEnergyToPlayBoardWeek)
            return false;
        if (!TapIfVisible("BoardWeekHomeIcon/Button"))
            return false;
        Wait(SecondsToReadScreen);
        return TapIfVisible("BoardWeekPopup/PlayButton");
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
        for (var swipe = 0; swipe < MaxRewardClaimAttempts && CanPlayOnBoard && HasUnclaimedDailyChallengeReward(); swipe++)
        {
            var icon = Board.ScreenParts.TaskStripController.Node.GetComponentInChildren<DailyChallengeTaskStripIcon>();
            if (icon != null)
                TapOrScrollToButton(icon.Button.Node, SecondsToReadScreen);
        }
    }

    private void TapDailyChallengeClaimButtons()
    {
        // The last claimed reward may still fly in front of the next button, so a tap can miss.
        var missedTaps = 0;
        while (missedTaps < 3 && game.PopupName == nameof(DailyChallengeDayPopup))
        {
            var hasTapped = TapIfVisible("BigRewardClaimButton", "DailyChallengeTaskRow/ClaimButton");
            missedTaps = hasTapped ? 0 : missedTaps + 1;
            Wait(SecondsToReadScreen);
        }
    }

    /// <summary>Opens hats (Hat Trick) or tiles (Guess Who) while the player has the currency for them.</summary>
    private bool TryPlayHatTrickOrGuessWho()
    {
        var tapCount = 0;
        while (tapCount < MaxTapsOnHatsAndTiles && !IsInTutorial)
        {
            var popup = PopupManager.FindPopupInTopLayer<OwnCurrencyEventMainPopup>();
            if (popup?.Handler is not IEventWithOwnCurrency currencyHandler || !currencyHandler.DoesPlayerHaveEventCurrency())
                break;
            var hatsAndTiles = GetReachableHatsAndTiles(popup);
            if (hatsAndTiles.Count > 0)
            {
                const int DistanceBetweenTaps = 7;
                var scatteredIndex = tapCount * DistanceBetweenTaps % hatsAndTiles.Count;
                Tap(GetScreenPosition(hatsAndTiles[scatteredIndex]), SecondsToReadScreen);
            }
            else if (!TapIfVisible(PreferredPopupButtons))
                break;
            tapCount++;
            WaitUntilGameAcceptsInput(MaxEventAnimationSeconds);
        }
        return tapCount > 0;
    }

    private static List<Node> GetReachableHatsAndTiles(OwnCurrencyEventMainPopup popup)
    {
        var hats = popup.Node.GetComponentsInChildren<HatTrickHatView>(activeOnly: true);
        var tiles = popup.Node.GetComponentsInChildren<GuessWhoTileView>(activeOnly: true).Where(tile => !tile.Cell.IsTileBroken);
        var buttons = hats.Select(hat => hat.HatButton.Node).Concat(tiles.Select(tile => tile.TileButton.Node));
        return [.. buttons.Where(button => button.IsActiveInTree && HeadlessEngine.CanPointerReach(button))];
    }
}
