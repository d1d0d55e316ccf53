namespace RibbonRoom;

/// <summary>The customer on a task card: a figure that appears, waits, gives thanks and leaves, and the particles around it.</summary>
public class TaskCardCustomer : Component
{
    public Figure CharacterFigure = null!;
    public Particles TaskReadyParticles = null!;
    public Particles ThanksParticles = null!;

    private CharacterState _state;
    private bool _isAppearAnimationFinished,
        _isHappy,
        _isServed;

    private enum CharacterState
    {
        None,
        Empty,
        Up,
        Idle,
        Happy,
        Down,
    }

    public int CharacterIndex { get; private set; }

    private CharacterState StateWhileWaiting => _isHappy ? CharacterState.Happy : CharacterState.Idle;

    public void SetCharacter(int characterIndex, string characterArtName)
    {
        CharacterIndex = characterIndex;
        CharacterFigure.Art = characterArtName;
    }

    /// <summary>Prepares the customer for a new task.</summary>
    public void ForgetTask() => (_state, _isAppearAnimationFinished, _isServed, _isHappy) = (CharacterState.None, false, false, false);

    public void Hide() => SetState(CharacterState.Empty);

    /// <summary>Like <see cref="Hide"/>, but also ends the appear animation.</summary>
    public void HideAtOnce() => RestartAnimation(CharacterState.Empty);

    public void Appear() => SetState(CharacterState.Up);

    public void AppearOrHideOnScreenChange(bool isAppearing)
    {
        // Does not play the appear animation again if the customer is already visible.
        bool isStanding = _state is CharacterState.Up or CharacterState.Idle or CharacterState.Happy;
        if (_isServed || (isAppearing && isStanding))
            return;
        if (isAppearing)
            Appear();
        else
            HideAtOnce();
    }

    public void StartWaiting()
    {
        _isAppearAnimationFinished = true;
        RestartAnimation(StateWhileWaiting);
    }

    /// <param name="isHappy">True if the customer can be served.</param>
    public void SetMood(bool isHappy)
    {
        _isHappy = isHappy;
        SetState(StateWhileWaiting);
    }

    /// <summary>The player has completed the task. From now on, the customer only gives thanks and leaves.</summary>
    public void OnServed() => _isServed = true;

    public void Thank()
    {
        CharacterFigure.PlayClip("THANKS_ANIM");
        ThanksParticles.Play();
    }

    public void Leave() => SetState(CharacterState.Down);

    protected override void Update()
    {
        bool glows = _state == CharacterState.Happy && !_isServed;
        if (glows == TaskReadyParticles.Node.Active)
            return;
        TaskReadyParticles.Node.SetActive(glows);
        if (glows)
            TaskReadyParticles.Play();
    }

    // Plays the state's animation from its start, even if the character is already in this state.
    private void RestartAnimation(CharacterState state)
    {
        _state = CharacterState.None;
        SetState(state);
    }

    // The appear animation is not interrupted, because it selects the idle or happy state itself when it ends. Only hiding the customer at
    // once or the customer's leaving can end it early.
    private void SetState(CharacterState state)
    {
        if (!CanSwitchTo(state))
            return;
        _state = state;
        switch (state)
        {
            case CharacterState.Empty:
                var stoppedClip = CharacterFigure.PlayClip("UP_ANIM");
                stoppedClip.Speed = 0;
                stoppedClip.PoseBlendSeconds = 0;
                break;
            case CharacterState.Up:
                CharacterFigure.PlayClip("UP_ANIM").EndReached += _ => StartWaiting();
                break;
            case CharacterState.Idle:
                // Plays the animation at a random speed for each customer. Otherwise all of them would nod at the same time.
                CharacterFigure.PlayClip("IDLE_ANIM", loop: true).Speed = Rng.PickInRangeForVisualEffect(0.8f, 1.2f);
                break;
            case CharacterState.Happy:
                CharacterFigure.PlayClip("REACTION_ANIM");
                CharacterFigure.QueueClip("HAPPY_ANIM", loop: true);
                break;
            case CharacterState.Down:
                CharacterFigure.PlayClip("DOWN_ANIM");
                break;
        }
    }

    private bool CanSwitchTo(CharacterState state)
    {
        if (state == _state)
            return false;
        if (_isServed && state != CharacterState.Down)
            return false;
        bool isWaitingState = state is CharacterState.Idle or CharacterState.Happy;
        bool isAppearing = !_isAppearAnimationFinished || _state is CharacterState.Up or CharacterState.Empty;
        return !isWaitingState || !isAppearing;
    }
}
