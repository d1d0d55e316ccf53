namespace RibbonRoom;

/// <summary>Shows the trail from the open step on.</summary>
public sealed class EndlessTreasurePopup : BasePopup
{
    private const float CardSlideSeconds = 0.32f,
        SecondsBetweenCards = 0.03f;

    /// <summary>
    /// The shown step index while the popup starts with a bought step. It differs from every real index, so the popup then moves on.
    /// </summary>
    private const int NoShownStepIndex = int.MinValue;

    public FeatureCountdownView Countdown = null!;

    /// <summary>The places of the cards, in the order of the trail.</summary>
    public List<Node> CardSlots = [];

    public string CardViewName = "";

    private readonly List<EndlessTreasureStepCard> _cards = [];
    private readonly List<GrantedRewards> _claimedRewards = [];
    private int _shownStepIndex;

    /// <summary>The end of the cycle of the shown cards, which may be older than the handler's cycle.</summary>
    private long _shownCycleEndMs;
    private string _reportedName = "";
    private bool _isAnimatingCards;

    private static EndlessTreasureHandler TrailHandler => EndlessTreasureHandler.Current!;

    public override bool CanGrantUnlimitedEnergy => true;

    public override string GetReportedName() => _reportedName;

    /// <param name="boughtStep">
    /// A step that was paid for while the popup was closed. It is shown first, and claimed while the player watches.
    /// </param>
    public void Initialize(RewardBundleData? boughtStep = null)
    {
        ReportedDetail = EndlessTreasureHandler.GetNextPackageToBuy()?.GetProductId() ?? "";
        _shownCycleEndMs = TrailHandler.CycleEndMs;
        _reportedName = TrailHandler.IsFashionTrail ? "endless_daduv" : "endless";
        _shownStepIndex = boughtStep == null ? TrailHandler.CurrentStepIndex : NoShownStepIndex;
        foreach (var (step, slot) in GetStepsToShow(boughtStep).Zip(CardSlots))
            _cards.Add(CreateCard(step, isLocked: _cards.Count > 0, slot));
        Countdown.UpdateCountdownText(Math.Max(0, TrailHandler.CycleEndMs - DateUtils.GetCurrentUnixMilliseconds()));
        if (!TrailHandler.IsFashionTrail)
            PlayCardEntranceAnimation().FireAndForget();
    }

    private List<RewardBundleData> GetStepsToShow(RewardBundleData? boughtStep)
    {
        List<RewardBundleData> steps =
        [
            .. Enumerable.Range(0, CardSlots.Count).Select(TrailHandler.GetUpcomingStep).OfType<RewardBundleData>(),
        ];
        if (boughtStep != null)
            steps.Insert(0, boughtStep);
        return steps;
    }

    /// <summary>The claimed rewards fly after the popup has closed, because it covers the counters.</summary>
    public override void OnPopupClosed()
    {
        base.OnPopupClosed();
        if (_claimedRewards.Count > 0)
            GrantedRewards.CombineGrantedRewards(_claimedRewards).FlyToCounters();
    }

    public override void OnCloseClicked()
    {
        if (!_isAnimatingCards)
            Close();
    }

    internal void ClaimOrBuyStep(EndlessTreasureStepCard card)
    {
        if (_isAnimatingCards || card != _cards[0] || TrailHandler.CycleEndMs != _shownCycleEndMs)
            return;
        if (card.Package != null)
            BuyStep(card, card.Package.GetProductId());
        else if (card.IsFree)
            _claimedRewards.Add(TrailHandler.ClaimFreeStep());
        else
            ShopHelper.ShowWarningAtNode(card.PurchaseButton.Node, "key_notready");
    }

    protected override void UpdateEveryFrame()
    {
        bool isShownCycleCurrent = TrailHandler.CycleEndMs == _shownCycleEndMs;
        long remainingMs = isShownCycleCurrent ? _shownCycleEndMs - DateUtils.GetCurrentUnixMilliseconds() : 0;
        Countdown.UpdateCountdownText(Math.Max(0, remainingMs));
        if (_isAnimatingCards || !IsOpeningAnimationFinished || PopupManager.FindTopLayerPopup<BasePopup>() != this)
            return;
        if (remainingMs < 1)
            OnCloseClicked();
        else if (TrailHandler.CurrentStepIndex != _shownStepIndex)
            PlayStepChangeAnimation().FireAndForget();
        else if (!TrailHandler.IsActive)
            OnCloseClicked();
    }

    private static void BuyStep(EndlessTreasureStepCard card, string productId)
    {
        var store = IAPController.Instance!;
        var isPurchasable = store.CanPurchaseOrShowWarning(productId, card.PurchaseButton.Node);
        if (isPurchasable)
            store.StartPurchase(new(productId, IsOnHomeScreen: true, IsFromEndlessOffer: true));
    }

    private EndlessTreasureStepCard CreateCard(RewardBundleData step, bool isLocked, Node cardSlot)
    {
        var card = ViewFactory.Create<EndlessTreasureStepCard>(CardViewName, cardSlot);
        card.Initialize(step, isLocked, this);
        return card;
    }

    /// <summary>Moves the cards in from the side. Used only on the standard trail.</summary>
    private async Task PlayCardEntranceAnimation()
    {
        _isAnimatingCards = true;
        _cards.ForEach(card => card.Node.SetActive(false));
        await WaitUntilOpeningAnimationFinished();
        foreach (var card in _cards)
        {
            card.Node.SetActive(true);
            card.Node.AnchoredPosition = new(Screen.Width, 0);
            _ = card.Node.MoveAnchored(Vector2.Zero, CardSlideSeconds).SetEase(Ease.OutBack);
            await Async.Delay(SecondsBetweenCards, DestroyToken);
        }
        await Async.Delay(CardSlideSeconds, DestroyToken);
        _isAnimatingCards = false;
    }

    private async Task PlayStepChangeAnimation()
    {
        using var hold = InputBlocker.Block(this);
        _isAnimatingCards = true;
        _shownStepIndex = TrailHandler.CurrentStepIndex;
        await RemoveClaimedCard();
        await MoveCardsToNextSlots();
        _cards.FirstOrDefault()?.Unlock();
        await AddCardToLastSlot();
        _isAnimatingCards = false;
    }

    private async Task RemoveClaimedCard()
    {
        var claimedCard = _cards[0];
        _cards.RemoveAt(0);
        await claimedCard.AnimateRewardsOutOfCard(CardSlots[0].Parent!);
        await claimedCard.PlayDisappearAnimation().WaitForEnd(DestroyToken);
        claimedCard.Node.Destroy();
    }

    private async Task MoveCardsToNextSlots()
    {
        foreach (var (slotIndex, card) in _cards.Index())
        {
            card.Node.SetParent(CardSlots[slotIndex], keepWorldTransform: true);
            _ = card.Node.MoveAnchored(Vector2.Zero, CardSlideSeconds);
        }

        await Async.Delay(CardSlideSeconds, DestroyToken);
    }

    private async Task AddCardToLastSlot()
    {
        var newStep = TrailHandler.GetUpcomingStep(CardSlots.Count - 1);
        if (newStep != null)
        {
            var newCard = CreateCard(newStep, isLocked: true, CardSlots[^1]);
            _cards.Add(newCard);
            await AnimationPreset.GetByName("Arrive").StartAnimation(newCard.Node).WaitForEnd(DestroyToken);
        }
    }
}
