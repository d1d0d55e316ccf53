/*
 * Replays a sprint for the player. ShowContentForState makes sure that a race exists, builds
 * RacerPositions from it, draws the state before the moves, marks the sprint as seen and then
 * starts ShowMovesAndOpenChest. That task waits, plays the racers' moves and, if a chest is due,
 * has RaceHandler claim it, shows the rewards and closes the popup. Subclasses draw the track, the
 * sprint number and the movement, and they read RacerPositions, which is null until the content
 * has been shown once.
 */
namespace RibbonRoom;

/// <summary>
/// Shows a sprint as the player last saw it, moves all racers to their current positions, and then opens the player's chest.
/// </summary>
public abstract class RaceMainPopup : RecurringEventFullScreenPopup
{
    public Button PlayButton = null!;
    public Label PlayButtonText = null!;

    public Label GoalPointsText = null!;

    /// <summary>The chests, from gold to bronze.</summary>
    public List<RaceChest> Chests = [];

    /// <summary>
    /// Held from the moment a due chest is noticed until its reward has been claimed.
    /// </summary>
    private InputBlock? _inputBlock;

    /// <summary>The node that the tutorial points at.</summary>
    protected abstract Node RaceTrackNode { get; }

    protected RaceHandler RaceHandler => (RaceHandler)Handler;

    protected RaceContent RaceContent => RaceHandler.Content;

    protected RacerPositionsInPopup RacerPositions { get; private set; } = null!;

    protected override Node? FindTutorialTarget(TutorialStepId step) =>
        step switch
        {
            TutorialStepId.FeaturePurpose => RaceTrackNode,
            TutorialStepId.FeaturePlayButton => PlayButton.Node,
            _ => base.FindTutorialTarget(step),
        };

    protected override void ShowContentForState()
    {
        // Before the player has started, there may be no race to draw. Starting it as a tutorial
        // leaves FirstMainPopupOfSprint false, so this showing doesn't open the gold chest's
        // contents by itself.
        if (RaceHandler.Race == null)
            RaceHandler.StartRace(isInTutorial: true);
        RaceHandler.Race!.AssignChestsToFinishers();
        ShowLastSeenSprintState(RaceHandler.Race);
        // Must be read before OnMainPopupOpened, which marks the sprint as seen.
        var isFirstShowingOfSprint = RaceHandler.IsCurrentSprintUnseen;
        // During the tutorial the player has not started yet, so the race must neither be resumed
        // nor marked as seen.
        if (Handler.CurrentRun.HasPlayerStarted)
            RaceHandler.OnMainPopupOpened();
        ShowPlayButtonText();
        RunOrClose(ShowMovesAndOpenChest(isFirstShowingOfSprint));
    }

    private void ShowLastSeenSprintState(Race race)
    {
        RacerPositions = new(race, Handler.Progress.CurrentStep!.NeededPoint);
        // Keeps the number within the existing sprints: with 5 steps, 0 is shown as 1 and 6 as 5.
        ShowSprintNumber(Math.Clamp(Handler.Progress.CurrentStepNumber, 1, Handler.Progress.Steps.Count));
        GoalPointsText.Text = NumberFormatter.Format(Handler.Progress.CurrentStep.NeededPoint);
        ShowChests();
        PlaceRacers();
    }

    private void ShowPlayButtonText()
    {
        // An inactive event is over only for a player who has started. Before the start it is
        // merely waiting, and the button may still say "play".
        var isEventOver = Handler.CurrentRun.HasPlayerStarted && !Handler.IsActive;
        var leadsToBoard = !WillAnotherEventPopupOpen() && !isEventOver;
        PlayButtonText.Text = Localizer.GetText(leadsToBoard ? "key_play" : "key_ok");
    }

    private void ShowChests()
    {
        foreach (var (i, chest) in Chests.Index())
        {
            // Index 0 is gold and has the highest platform; silver and bronze lie one and two
            // below it. The platform before the move counts, so a chest that a racer reaches
            // during this showing is still drawn as untaken at first.
            var chestPlatform = RacerPositionsInPopup.GoldChestPlatformIndex - i;
            var isTaken = RacerPositions.Racers.Any(racer => racer.PlatformIndexBeforeMove == chestPlatform);
            chest.Initialize(RaceHandler.GetChestRewardForRank(i + 1), isTaken);
        }
    }

    protected abstract void ShowSprintNumber(int sprintNumber);

    protected abstract void PlaceRacers();

    /// <summary>Moves all racers to their current positions and waits for the last one.</summary>
    protected abstract Task PlayRacerMoveAnimations();

    /// <summary>Keeps the popup open while there are moves to show.</summary>
    protected override bool ShouldCloseWhenEventEnds(EventEndReason endReason) =>
        !RacerPositions.HasMovesToShow && base.ShouldCloseWhenEventEnds(endReason);

    /// <summary>
    /// The popup can outlive the event while moves are shown, so a click on the button may come
    /// after the end. It then works like the close button.
    /// </summary>
    protected override void OnPlayClickedDuringEvent()
    {
        if (Handler.EventState == RecurringEventState.Finished)
            OnCloseClicked();
        else
            base.OnPlayClickedDuringEvent();
    }

    protected override void ClosePopupOfTeaserOrActiveEvent()
    {
        // If the event times out while the popup is open, OnEventFinished sets ShowLastMainPopup
        // again. Without clearing it here, the result just watched would count as unseen and hold
        // back the end popup.
        if (!Handler.IsActive)
            RaceHandler.MarkFinalResultAsSeen();
        base.ClosePopupOfTeaserOrActiveEvent();
    }

    private async Task ShowMovesAndOpenChest(bool isFirstShowingOfSprint)
    {
        // Both values are read before the first await and decide the whole course, even if the
        // race changes during the delays.
        var isChestDue = RaceHandler.CanOpenChest;
        var hasMovesToShow = RacerPositions.HasMovesToShow;
        // With a chest due, input stays blocked until the claim. Otherwise the moves count as seen
        // at once, even if the player leaves before the animation ends.
        if (isChestDue)
            InputBlocker.Block(ref _inputBlock, this);
        else
            RaceHandler.Race!.MarkRacerMovesAsSeen();
        await Async.Delay(RaceContent.InitialDelay, DestroyToken);
        var showsGoldChestContents = isFirstShowingOfSprint && !isChestDue && Handler.IsActive;
        if (showsGoldChestContents)
            Chests[0].OnClicked();
        if (hasMovesToShow)
        {
            await PlayRacerMoveAnimations();
            await Async.Delay(RaceContent.AfterJumpAnimationsDelay, DestroyToken);
        }
        if (isChestDue)
            await OpenChest();
    }

    private async Task OpenChest()
    {
        // Read before the claim, which already starts the next sprint. The first racer is the
        // player.
        var rank = RacerPositions.Racers[0].Rank;
        // The reward is granted and saved before the reward screen appears, so the screen only
        // presents it.
        var grantedRewards = RaceHandler.ClaimChestAndStartNextSprint();
        UnblockInputForRewardScreen();
        await grantedRewards.ShowAndQueueForFlight(CreateRewardScreenOptions(rank), DestroyToken);
        CloseAndFlyRewards();
    }

    private void UnblockInputForRewardScreen() => _inputBlock?.Dispose();

    private RewardPresentationOptions CreateRewardScreenOptions(int rank) =>
        new()
        {
            ChestArtName = RaceHandler.Content.Chest,
            ChestSkinName = rank switch
            {
                1 => "gold",
                2 => "silver",
                _ => "bronze",
            },
            TitleKey = $"{Handler.GetTextTableName()}/key_rewards_screen_rank_{rank}",
        };

    private void CloseAndFlyRewards()
    {
        // Claiming the last chest finishes the event, so the state is checked after the claim. The
        // result is stored now because the callback below uses it after the popup has been told to
        // close.
        var goesHome = Handler.EventState == RecurringEventState.Finished && CurrentGame.IsBoardShown;
        OpenSpecialOfferIfDue(EventOfferOpenReason.MainPopupClose);
        Close();
        GrantedRewards.FlyQueuedRewards(() =>
        {
            RaceHandler.RequestNextSprintPopup();
            // After the event, leads to the home screen, because the event's end popup opens only there.
            if (goesHome)
                BoardSceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        });
    }
}
