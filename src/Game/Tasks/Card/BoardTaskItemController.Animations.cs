/*
 * Moves the card's customer, stand, done button and particles, with _data.AnimationState as the
 * record of what the customer is doing. A normal entry runs from PerformInitAnimations, which
 * resets the card and raises the stand, through the Up state to PlayIdleAnimation, which settles
 * on Idle or Happy. SetCharAnim is the gate that decides whether a requested state may start;
 * methods that must get past it first set the state to None. UpdateTick follows the state and
 * turns the glow on and off.
 */
namespace RibbonRoom;

public partial class BoardTaskItemController : IPerformCameraChangeAnimation
{
    public Figure CharAnimGraphic = null!;
    public Clip TopMask = null!;
    public Particles TaskDoneParticle = null!;
    public Particles ThanksParticle = null!;
    public AnimationLoop ScaleUpGoalBackground = null!;
    public AnimationLoop TaskDoneStandAnimationLoop = null!;

    /// <summary>
    /// Remembers what the button last showed. Goals are recounted often, and without this each
    /// recount would start the pop-in again.
    /// </summary>
    private bool _isDoneShown;

    protected enum CharState
    {
        None,
        Empty,
        Up,
        Idle,
        Happy,
        Down,
    }

    private CharState RestingState => _data.IsDoneable ? CharState.Happy : CharState.Idle;

    private Node Stand => TaskStandImage.Node;

    public void InitChar(int activeCharIndex, string figure)
    {
        ActiveCharAnimationIndex = activeCharIndex;
        CharAnimGraphic.Art = figure;
    }

    public void PerformCameraChangeAnimation(bool appear)
    {
        if (IsCompleted || !TaskContainerRect.Active)
            return;
        // Who stood there when the screen came into view, as at the start of the game, does not come a second time.
        if (appear && _data.AnimationState is CharState.Up or CharState.Idle or CharState.Happy)
            return;
        // None differs from Empty, so the gate lets the figure be put back to its hidden pose even
        // if Empty was the state already.
        if (!appear)
            _data.AnimationState = CharState.None;
        SetCharAnim(appear ? CharState.Up : CharState.Empty);
    }

    /// <summary>
    /// Both values must be set before SetCharAnim: it refuses a resting state while the entry is
    /// unfinished or while the state is still Up or Empty.
    /// </summary>
    public void PlayIdleAnimation()
    {
        (_data.AnimationState, _data.AppearAnimFinished) = (CharState.None, true);
        SetCharAnim(RestingState);
    }

    public void ResetUI()
    {
        TopMask.Enabled = false;
        _data.AnimationState = CharState.None;
        SetCharAnim(CharState.Empty);
        GoalUIList.ForEach(view => view.Clear());
        // Also clears _isDoneShown, so the next task's button can pop in. The line after it hides
        // the button at once instead of waiting for the pop-away.
        ArrangeDoneUIActiveNess(false);
        DoneUI.SetActive(false);
        // Running tweens go first, or one left from an entry or a leave would overwrite the
        // position and scale set below.
        Stand.KillTweens();
        Stand.AnchoredPosition = Vector2.Zero;
        Stand.SetScale(1);
    }

    public void ArrangeDoneUIActiveNess(bool active)
    {
        // On a completed card the button goes but the frame stays: a call with true becomes false
        // here, and IsCompleted alone keeps DoneFrame on.
        active &= !IsCompleted;
        DoneFrame.SetActive(active || IsCompleted);
        if (active == _isDoneShown)
            return;
        _isDoneShown = active;
        DoneUI.KillTweens();
        if (!active)
        {
            AnimationLoop.PopAway(DoneUI);
            return;
        }
        DoneUI.SetActive(true);
        AnimationLoop.Named("PopIn").StartAnim(DoneUI).OnComplete(() => AnimationLoop.Named("ScrollableAreaTaskGoScale").StartAnim(DoneUI));
    }

    public void AnimateGoalUI(int goalUIIndex)
    {
        var view = ViewOfGoal(goalUIIndex);
        view.AnimateImage();
        Effects.Play("HitBurst", view.ItemImage.Node.WorldPosition);
    }

    /// <summary>A chapter's card shows one goal for all of its things.</summary>
    public TaskGoalView ViewOfGoal(int index) => GoalUIList[Math.Min(index, GoalUIList.Count - 1)];

    protected override void UpdateTick()
    {
        // Compared with the particle's present state, so Play runs once when the glow begins and
        // not on each tick.
        bool glows = _data.AnimationState == CharState.Happy && !IsCompleted;
        if (glows == TaskDoneParticle.Node.Active)
            return;
        TaskDoneParticle.Node.SetActive(glows);
        if (glows)
            TaskDoneParticle.Play();
    }

    protected void PerformInitAnimations(bool playAllAppearAnims)
    {
        // Must come before UpdateGoalUI, since it clears the goal views that the count then fills.
        // A height of 0 lets the stand rise from flat, and the customer comes up when that has
        // ended.
        ResetUI();
        Stand.Scale = new Vector2(1, playAllAppearAnims ? 0 : 1);
        UpdateGoalUI();
        BoardTaskItemCurrencyPanelView.SetActiveness(enable: true, playAllAppearAnims);
        ScaleUpGoalBackground.StartAnim(Stand).OnComplete(() => SetCharAnim(CharState.Up));
    }

    // Nothing cuts the entry short: when it ends it picks the resting state itself. Only leaving, or a reset, goes before.
    protected void SetCharAnim(CharState state)
    {
        // Three requests are refused: the state already playing, which would restart; anything but
        // Down on a completed card; and rest before the entry has ended. If the goals are met
        // while the customer is still rising, Happy is refused now and PlayIdleAnimation chooses
        // it at the end.
        bool isResting = state is CharState.Idle or CharState.Happy;
        if (
            state == _data.AnimationState
            || (IsCompleted && state != CharState.Down)
            || (isResting && (!_data.AppearAnimFinished || _data.AnimationState is CharState.Up or CharState.Empty))
        )
            return;
        _data.AnimationState = state;
        switch (state)
        {
            case CharState.Empty:
                var held = CharAnimGraphic.Play("UP_ANIM");
                (held.Speed, held.MixDuration) = (0, 0);
                break;
            case CharState.Up:
                CharAnimGraphic.Play("UP_ANIM").Completed += _ => PlayIdleAnimation();
                break;
            case CharState.Idle:
                // Each at a pace of their own, or the whole row would nod together.
                CharAnimGraphic.Play("IDLE_ANIM", loop: true).Speed = Rng.Cosmetic(0.8f, 1.2f);
                break;
            case CharState.Happy:
                CharAnimGraphic.Play("REACTION_ANIM");
                // Queued behind the reaction, which plays once before the loop begins.
                CharAnimGraphic.Queue("HAPPY_ANIM", loop: true);
                break;
            case CharState.Down:
                CharAnimGraphic.Play("DOWN_ANIM");
                break;
        }
    }
}
