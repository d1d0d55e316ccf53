/*
 * Plays the game through its pointer and keys, following the tutorial's hints and otherwise
 * closing popups, finishing tasks, merging items or tapping spawners. PlayUntil and FollowTutorial
 * loop over PlayOneMove, which records a newly opened step or tries one move, then lets a quarter
 * of a second pass. TryPlayMove ranks the choices, and its result tells whether the player got on.
 * Without progress for 20 seconds, PlayOneMove throws. The times kept in fields are in
 * Time.RealSeconds, which can jump back to 0, so they are corrected after each move.
 */
namespace Workbench;

/// <summary>Simulates a player who does what the tutorial shows, or else makes the simplest possible move.</summary>
public sealed class TutorialAutoPlayer(HeadlessGame game)
{
    private const float MaxSecondsWithoutMove = 20,
        SecondsBeforeLeavingHomeScreen = 1,
        SecondsBeforeClosingPopup = 0.4f,
        SecondsUntilTutorialStepIsOpen = 0.6f;

    private const double HoursToRefillEnergy = 3;

    /// <summary>
    /// The popup seen last and the time it was first seen; IsPopupOpenLongEnough sets both
    /// together.
    /// </summary>
    private BasePopup? _popup;
    private double _popupOpenedTime;
    private double _lastMoveTime = Time.RealSeconds,
        _lastInputBlockTime;

    /// <summary>The tutorial steps that have been shown, in order.</summary>
    public List<int> SeenStepNumbers { get; } = [];

    public IEnumerable<TutorialStepId> SeenSteps => SeenStepNumbers.Select(step => (TutorialStepId)step);

    /// <summary>Called when a tutorial step has opened and its animation has ended, before the player acts.</summary>
    public Action<int>? StepOpened { get; set; }

    /// <summary>
    /// 0 means that no step is open; the checks in this class rely on it.
    /// </summary>
    private static int CurrentStepNumber => (int)Tutorials.ActiveStepId;

    /// <summary>Plays until this tutorial step is open.</summary>
    public void PlayUntilStep(int stepNumber) => PlayUntil(() => CurrentStepNumber == stepNumber);

    /// <summary>Follows the tutorial until no step has been open for a while, and makes no other moves.</summary>
    public void FollowTutorial()
    {
        var idleSeconds = 0f;
        // Six idle rounds in a row end the loop, as 6 × 0.25 = 1.5. An open step or blocked input
        // sets the count back to 0, so a short pause between two steps does not end it.
        while (idleSeconds < 1.5f)
        {
            var isIdle = CurrentStepNumber == 0 && !Tutorials.IsInputBlocked && !Pointer.IsBlocked;
            idleSeconds = isIdle ? idleSeconds + 0.25f : 0;
            // Without a hint the player may still close a popup, but it leaves the board and the
            // play button alone.
            PlayOneMove(canMoveWithoutHint: false);
        }
    }

    /// <summary>
    /// The condition is checked before each move, so nothing is played if it already holds. The
    /// timeout is in seconds of the game's clock. Being stuck can end the loop earlier, with the
    /// exception from PlayOneMove.
    /// </summary>
    public void PlayUntil(Func<bool> isDone, float timeoutSeconds = 1800)
    {
        var endTime = Time.RealSeconds + timeoutSeconds;
        while (!isDone())
        {
            if (Time.RealSeconds > endTime)
                throw new HeadlessGameException(
                    $"The simulated player did not reach the tutorial step. Steps so far: {string.Join(' ', SeenStepNumbers)}\n{game.DescribeGameState()}"
                );
            PlayOneMove(canMoveWithoutHint: true);
        }
    }

    /// <summary>Makes the move that the tutorial shows; returns false if it shows none.</summary>
    public bool TryFollowHint()
    {
        // A target with a destination asks for a drag, and a target alone for a tap. A text box
        // without a target is answered by a tap in the middle of the screen.
        var guide = TutorialController.Instance.Overlay;
        var target = guide.HandOrArrowTarget;
        var destination = guide.Hand.Destination;
        if (target != null && destination != null)
            game.Drag(GetScreenPosition(target), GetScreenPosition(destination));
        else if (target != null)
            game.Tap(GetScreenPosition(target));
        else if (guide.TextBox.Config != null)
            game.Tap(Screen.Size / 2);
        else
            return false;
        return true;
    }

    private static Vector2 GetScreenPosition(Node node) => Camera.WorldToScreen(node.WorldRect.Center);

    private void PlayOneMove(bool canMoveWithoutHint)
    {
        // Only the last recorded step is compared, so a step that returns after another is
        // recorded again: 3, 4, 3 gives three entries. On an empty list LastOrDefault gives 0,
        // which no open step equals.
        var isNewStep = CurrentStepNumber != 0 && SeenStepNumbers.LastOrDefault() != CurrentStepNumber;
        if (isNewStep)
        {
            SeenStepNumbers.Add(CurrentStepNumber);
            WaitForNewStep(CurrentStepNumber);
            // A new step counts as progress and restarts the 20 seconds.
            _lastMoveTime = Time.RealSeconds;
        }
        else if (game.AcceptsInput && !Tutorials.IsInputBlocked && TryPlayMove(canMoveWithoutHint))
            _lastMoveTime = Time.RealSeconds;
        // Time has to pass even when no move was possible, because animations, blocks and the time
        // limits only advance with it.
        game.RunFor(0.25f);
        if (Pointer.IsBlocked)
            _lastInputBlockTime = Time.RealSeconds;
        // Must come before the check below. If the last move was at 500 and the clock is back at
        // 2, the difference would be -498 and a stuck player would go unnoticed until 520; now it
        // counts from 2.
        ReplaceFutureTimesWithNow();
        if (Time.RealSeconds - _lastMoveTime > MaxSecondsWithoutMove)
            throw new HeadlessGameException(
                $"The simulated player is stuck in the tutorial. Steps so far: {string.Join(' ', SeenStepNumbers)}\n{game.DescribeGameState()}"
            );
    }

    private void WaitForNewStep(int stepNumber)
    {
        game.RunFor(SecondsUntilTutorialStepIsOpen);
        StepOpened?.Invoke(stepNumber);
    }

    /// <summary>The game's clock starts at 0 again after a restart.</summary>
    private void ReplaceFutureTimesWithNow()
    {
        _lastMoveTime = Math.Min(_lastMoveTime, Time.RealSeconds);
        _lastInputBlockTime = Math.Min(_lastInputBlockTime, Time.RealSeconds);
    }

    private bool TryPlayMove(bool canMoveWithoutHint)
    {
        // A step's hint comes before all else. If the step shows none, a popup may still be
        // closed, but no free move is made while the step is open.
        if (CurrentStepNumber != 0 && TryFollowHint())
            return true;
        var popup = PopupManager.FindPopupInTopLayer<BasePopup>();
        if (popup != null)
            return IsPopupOpenLongEnough(popup) && TryClosePopup(popup);
        if (CurrentStepNumber != 0 || !canMoveWithoutHint)
            return false;
        // While items are moving this returns false, and the next round tries again.
        if (game.ScreenName == "board")
            return !game.Board.Grid.IsAnyItemMoving() && TryPlayMoveOnBoard();
        // The home screen is left only when the pointer has been free for a second, which gives a
        // tutorial time to start there.
        return Time.RealSeconds - _lastInputBlockTime > SecondsBeforeLeavingHomeScreen && TryTap("PlayButton");
    }

    /// <summary>Returns false for a popup that has just opened, because a tutorial may start in it.</summary>
    private bool IsPopupOpenLongEnough(BasePopup popup)
    {
        if (popup != _popup)
        {
            _popup = popup;
            _popupOpenedTime = Time.RealSeconds;
        }
        // Abs covers a restarted clock: the opening time then lies ahead and the plain difference
        // would be negative for a long time.
        return Math.Abs(Time.RealSeconds - _popupOpenedTime) > SecondsBeforeClosingPopup;
    }

    /// <summary>
    /// Tries the close button, a tap in the middle, Escape and finally the popup's last active
    /// button. A tap on the close button counts as success at once; otherwise the result tells
    /// whether the popup is gone.
    /// </summary>
    public bool TryClosePopup(BasePopup popup)
    {
        if (TryTap("Popup/CloseButton"))
            return true;
        game.Tap(Screen.Size / 2);
        // Escape only closes the popup when its rewards have been visible long enough.
        game.RunUntil(() => game.GameRoot.RewardFlights.WereRewardsDisplayedLongEnough);
        // The tap may have closed the popup or opened another above it, which Escape would then
        // hit instead.
        if (popup.IsAlive() && PopupManager.FindPopupInTopLayer<BasePopup>() == popup)
            game.PressKey(Key.Escape);
        game.RunFor(0.2f);
        // Some popups ignore Escape and can only be closed with a button.
        if (popup.IsAlive() && popup.Node.GetComponentsInChildren<Button>(activeOnly: true) is [.., var last])
            game.Tap(GetScreenPosition(last.Node));
        return !popup.IsAlive();
    }

    /// <summary>
    /// Returns false without tapping if the node is not visible or the pointer cannot reach it, so
    /// callers can go on to another move.
    /// </summary>
    private bool TryTap(string path)
    {
        var button = HeadlessEngine.FindVisibleNode(path);
        if (button == null || !HeadlessEngine.CanPointerReach(button))
            return false;
        game.Tap(GetScreenPosition(button));
        return true;
    }

    private bool TryPlayMoveOnBoard()
    {
        // A finished task comes before merging. Its card is scrolled to first, because TryTap
        // needs a button that is visible and within reach.
        var finishedTask = CurrentGame.TaskStrip!.Row.TaskCards.Find(card => card.CanCompleteTask);
        if (finishedTask != null)
        {
            CurrentGame.TaskStrip!.ScrollToEntry(finishedTask.Node);
            return TryTap("DoneButton");
        }
        // Trapped items are left out as things to drag or tap. TryMerge still looks for partners
        // among all items of the board.
        var freeItems = game.Board.Items.Where(item => !item.Entity.IsInJellyOrBubbleOrBox()).ToList();
        return TryMerge(freeItems) || TryTapSpawner(freeItems);
    }

    private bool TryMerge(List<ItemController> freeItems)
    {
        var board = game.Board;
        var goals = game.GameRoot.PlayerSave.BoardTask.ActiveTasks.SelectMany(task => task.SplitIntoSingleItemGoals()).ToList();
        foreach (var item in freeItems)
        {
            if (board.Items.FirstOrDefault(item.Drag.CanMergeIntoOrCharge) is not { } partner)
                continue;
            var equalFreeItemCount = freeItems.Count(other => other.Entity.HasSameLevelAndSet(item.Entity));
            // Counts the equal free items that no task asks for. With three equal items and one
            // goal, 2 are unneeded and two free ones may merge. With two items and one goal only 1
            // is, so merging both is skipped, but merging one into a jelly partner, which uses up
            // a single free item, is allowed.
            var unneededItemCount = equalFreeItemCount - goals.Count(goal => item.Entity.ToItemInfo() == goal.ToSavedItem());
            var isPartnerFree = !partner.Entity.IsJelly;
            var usedFreeItemCount = isPartnerFree ? 2 : 1;
            if (unneededItemCount < usedFreeItemCount)
                continue;
            game.Drag(GetScreenPosition(item.Node), GetScreenPosition(partner.Node));
            return true;
        }
        return false;
    }

    private bool TryTapSpawner(List<ItemController> items)
    {
        var player = game.GameRoot.PlayerSave;
        // A perishable spawner is preferred to one that the tasks need.
        var spawner = items.Find(item => item.Data is PerishableSpawnerBoardItem) ?? FindSpawnerForTasks(items, player);
        if (spawner == null || game.Board.Grid.IsFull())
            return false;
        // Without energy the game is minimized for 3 × 3600 = 10800 seconds so that energy
        // refills. If the free refill step is still pending, the spawner is tapped all the same.
        // Both count as a move.
        var isOutOfEnergy = player.User.Energy <= 0;
        var isNextRefillFree = Tutorials.IsStepPending(TutorialStepId.FreeRefill);
        if (isOutOfEnergy && !isNextRefillFree)
            game.MinimizeWindowFor(HoursToRefillEnergy * 3600);
        else
            game.Tap(GetScreenPosition(spawner.Node));
        return true;
    }

    private static ItemController? FindSpawnerForTasks(List<ItemController> items, PlayerSave player)
    {
        var missingItems = player.BoardTask.ActiveTasks.SelectMany(task => task.FindMissingItems(player));
        // Integer division rounds the set down to a multiple of ten, where the spawner is looked
        // for: an item of set 123 leads to set 120.
        var spawnerSets = missingItems.Select(item => item.SetID / 10 * 10);
        var spawners = spawnerSets.Select(set => items.Find(item => item.Entity.SetID == set && item.IsSpawner()));
        // The queries are lazy, so the search stops at the first missing item whose spawner is in
        // the list. The result is null if there is none.
        return spawners.FirstOrDefault(spawner => spawner != null);
    }
}
