namespace RibbonRoom;

/// <summary>
/// The place on the screen where the player has last tapped a done button. If the player taps there again, the next customer who can be
/// served comes to this place. While the player goes on tapping, taps there hit nothing else.
/// </summary>
public sealed class ServingPlace : GameComponent, IPressHandler, IClickHandler
{
    private const float MaxSecondsOfDoubleClick = 0.25f,
        MaxSecondsBetweenFastTaps = 2,
        RestSeconds = 1,
        RestSecondsWhileCustomersAreReady = 3;

    private TaskStripController _strip = null!;
    private TaskCardController? _servedCard,
        _calledCard;
    private IDisposable? _scrollLock;
    private Vector2 _buttonSize,
        _scrollOffsetBeforeCall;
    private double _servedAt = double.NegativeInfinity,
        _lastTapAt = double.NegativeInfinity;
    private bool _hasPlayerTappedEarly;

    /// <summary>
    /// True while the player taps on done buttons, and for a moment afterwards. Cards should not change their order then.
    /// </summary>
    public bool IsPlayerTapping =>
        Time.GameSeconds - _lastTapAt < (_strip.Row.IsAnyCustomerReady ? RestSecondsWhileCustomersAreReady : RestSeconds);

    private bool AreCustomersCalled => _scrollLock != null;

    public void Initialize(TaskStripController strip) => _strip = strip;

    /// <summary>Serves the customer whom the player means with a tap on a done button, if there is one.</summary>
    public void OnDoneButtonTapped(TaskCardController tappedCard)
    {
        if (FindCardMeantByTap(tappedCard) is { CanCompleteTask: true } card)
            ServeCustomer(card);
    }

    /// <summary>
    /// While cards change places, this is the card that was there before, and not the card that has just moved under the finger.
    /// </summary>
    private TaskCardController? FindCardMeantByTap(TaskCardController tappedCard)
    {
        var tapPosition = Camera.ScreenToWorld(Pointer.Position);
        var cardBeforeMove = _strip.Row.TaskCards.Find(card =>
            !card.IsCompleted && card.HasJustMoved && card.WasButtonAtPositionBeforeMove(card.DoneButton, tapPosition)
        );
        return cardBeforeMove ?? (tappedCard.HasJustMoved ? null : tappedCard);
    }

    private void ServeCustomer(TaskCardController card)
    {
        bool isCalledCustomer = card == _calledCard;
        if (!isCalledCustomer)
        {
            var button = card.DoneButton.Node;
            Node.WorldPosition = button.WorldRect.Center;
            _buttonSize = button.Size + new Vector2(2 * button.HitPadding);
        }
        bool isNextCustomerExpected = isCalledCustomer && Time.GameSeconds - _lastTapAt < MaxSecondsBetweenFastTaps;
        (_servedCard, _calledCard, _hasPlayerTappedEarly) = (card, null, false);
        _servedAt = _lastTapAt = Time.GameSeconds;
        _strip.CustomerTaskController.Completion!.CompleteTask(card).FireAndForget();
        if (isNextCustomerExpected)
            CallNextCustomer();
    }

    /// <summary>Scrolls the strip so that the called customer stays at this place, whatever else has changed its size.</summary>
    public void KeepCalledCustomerHere()
    {
        if (_calledCard.IsAlive())
            _strip.ScrollView.Content.Position -= new Vector2(GetDistanceTo(_calledCard), 0);
    }

    void IPressHandler.OnPress(PointerEvent pointer)
    {
        _lastTapAt = Time.GameSeconds;
        bool isDoubleClick = Time.GameSeconds - _servedAt < MaxSecondsOfDoubleClick;
        if (isDoubleClick)
            return;
        _hasPlayerTappedEarly = FindReadyCardHere() != null;
        if (!_hasPlayerTappedEarly)
            CallNextCustomer();
    }

    // The press has already called the customer. This component still handles the click, so that it hits nothing behind this place.
    void IClickHandler.OnClick(PointerEvent pointer) { }

    protected override void UpdateEveryFrame()
    {
        if (!IsPlayerTapping || Tutorials.IsTutorialActive)
        {
            Node.Size = Vector2.Zero;
            StopCallingCustomers();
            return;
        }
        var cardHere = FindReadyCardHere();
        bool canTapDoneButton = cardHere is { HasJustMoved: false };
        Node.Size = canTapDoneButton ? Vector2.Zero : _buttonSize;
        if (!canTapDoneButton || !_hasPlayerTappedEarly)
            return;
        _hasPlayerTappedEarly = false;
        if (!Pointer.IsBlocked && !PopupManager.IsAnyPopupActive() && cardHere!.CanCompleteTask)
            ServeCustomer(cardHere);
    }

    private void CallNextCustomer()
    {
        var readyCards = _strip.Row.TaskCards.FindAll(card => card.AreGoalsSatisfied);
        if (Pointer.IsBlocked || readyCards.Count == 0)
            return;
        if (!AreCustomersCalled)
        {
            _scrollOffsetBeforeCall = _strip.ScrollView.ScrollOffset;
            _scrollLock = _strip.Scrolling.Lock();
        }
        // Customers come from the right, like those who fill the gap of a customer who has left.
        _calledCard = readyCards.Find(card => GetDistanceTo(card) >= 0) ?? readyCards[^1];
        _strip.Cards.MakeRoomForNextCustomer(_servedCard);
    }

    private void StopCallingCustomers()
    {
        (_calledCard, _hasPlayerTappedEarly) = (null, false);
        if (!AreCustomersCalled)
            return;
        _scrollLock!.Dispose();
        _scrollLock = null;
        _strip.Scrolling.ScrollBackTo(_scrollOffsetBeforeCall);
    }

    private TaskCardController? FindReadyCardHere() =>
        _strip.Row.TaskCards.Find(card => card.AreGoalsSatisfied && MathF.Abs(GetDistanceTo(card)) < _buttonSize.X / 2);

    // Measures the position that the card has in the layout. Its visible content may still be on the way there.
    private float GetDistanceTo(TaskCardController card) => Node.Parent!.WorldToLocal(card.Node.WorldRect.Center).X - Node.Position.X;
}
