/*
 * Takes the card of a timed task from its entrance to its end. OnTaskInitialized stores the
 * countdown's place and gives the timer its entity, both of which UpdateTick relies on. RingIn
 * plays the clock while the card's content is hidden, until ShowTask swaps the two. Each tick asks
 * the timer whether the time is over, and RunOut then removes the task and closes the card.
 */
namespace RibbonRoom;

/// <summary>The card of a timed task: a clock rings it in, and it goes when its countdown ends.</summary>
public class BoardTimeLimitedTaskItemController : BoardTaskItemController
{
    /// <summary>
    /// The f makes this 1.25 seconds; integer division would give 1.
    /// </summary>
    private const float ClockParticleSeconds = 75 / 60f;

    public Node ClockObject = null!;
    public AnimationLoop ClockLoop = null!;
    public TimeLimitedTaskTimeController TimeController = null!;

    /// <summary>
    /// Read once at initialization, because UpdateTick overwrites the node's position.
    /// </summary>
    private Vector2 _timerPlace;

    /// <summary>The countdown's place while "Done!" lies on its usual one: left of the rewards, however wide the card is.</summary>
    private Vector2 PlaceAboveDone => new(124 - Node.Size.X / 2, 192);

    public void RingIn()
    {
        ClockObject.SetActive(true);
        ClockObject.SetScale(0);
        SetCharAnim(CharState.Empty);
        // The strip must be freed however the show ends.
        var still = Node.GetInParents<BoardScrollableAreaController>()!.HoldStill();
        ClockLoop
            .StartAnim(ClockObject)
            .InsertCallback(ClockParticleSeconds, () =>
                CurrentGame.ShownBoard?.MergeParticleController.CreateSubmitTaskParticle(CoinAppearParent.WorldRect.Center)
            )
            .OnComplete(ShowTask)
            .OnKill(() =>
            {
                TutorialController.IsAnyBoardFeatureTutorialActive = false;
                still.Dispose();
            });
    }

    protected override void OnTaskInitialized(Entrance entrance)
    {
        // Only a rung-in card starts hidden; ShowTask reveals it when the clock animation
        // completes.
        TaskContainerRect.SetActive(entrance != Entrance.RungIn);
        _timerPlace = TimeController.Node.AnchoredPosition;
        TimeController.InitTimer(BoardEntity.BoardTask.TimeLimitedTaskEntity!);
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        // A completed task must not run out, so its timer is no longer checked.
        if (IsCompleted)
            return;
        TimeController.Node.AnchoredPosition = DoneUI.Active ? PlaceAboveDone : _timerPlace;
        if (TimeController.UpdateTimer())
            RunOut();
    }

    public override void ShowServed()
    {
        base.ShowServed();
        TimeController.OnTaskCompleted();
    }

    private void RunOut()
    {
        // The saved task goes first, so that the refreshes below run without it.
        BoardEntity.BoardTask.RemoveTask(BoardTaskItem);
        Node.GetInParents<BoardScrollableAreaController>()!.Close(this);
        CurrentGame.ShownBoard?.LightDoneableCells();
        EventBusRaiser.BoardItemStatusChange(updateBoardTask: true);
        PopupManager.LookAgain();
    }

    private void ShowTask()
    {
        ClockObject.SetActive(false);
        TaskContainerRect.SetActive(true);
        PerformInitAnimations(playAllAppearAnims: true);
    }
}
