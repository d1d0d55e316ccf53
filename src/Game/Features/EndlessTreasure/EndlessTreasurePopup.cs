/*
 * Shows the trail as a row of cards and keeps it in step with EndlessTreasureHandler by polling.
 * Initialize builds the cards and remembers the step index and cycle end they stand for. A click
 * on a card reaches ClaimOrBuyStep, which claims or starts a purchase but moves no cards.
 * UpdateEveryFrame later sees that the handler's step index differs and plays the change: the
 * first card leaves, the others move up, and a new one fills the last slot. While
 * _isAnimatingStepCards is set, clicks, closing and further changes wait.
 */
namespace RibbonRoom;

/// <summary>Shows the current step of the trail and the steps after it.</summary>
public sealed class EndlessTreasurePopup : BasePopup
{
    private const float StepCardSlideSeconds = 0.32f,
        SecondsBetweenStepCardEntrances = 0.03f;

    /// <summary>
    /// The value of the shown step index if the popup opens with a step that was just bought. It differs from every real index, so the
    /// popup then moves on to the current step.
    /// </summary>
    private const int ShownStepIndexAfterPurchase = int.MinValue;

    public FeatureCountdownView Countdown = null!;

    /// <summary>The places of the cards, in the order of the trail.</summary>
    public List<Node> StepCardSlots = [];

    public string FreeCardViewName = "",
        PaidCardViewName = "";

    /// <summary>
    /// Same order as StepCardSlots, so index 0 is the step the player can act on. The list is
    /// shorter than the slots near the end of a trail that ends.
    /// </summary>
    private readonly List<EndlessTreasureStepCard> _stepCards = [];
    /// <summary>
    /// Rewards of free steps claimed while the popup is open, kept until OnPopupClosed.
    /// </summary>
    private readonly List<GrantedRewards> _claimedRewards = [];
    private int _shownStepIndex;

    /// <summary>The end of the cycle of the shown cards, which may be older than the handler's cycle.</summary>
    private long _shownTrailEndTimeMs;
    private string _nameForAnalytics = "";
    private bool _isAnimatingStepCards;

    private static EndlessTreasureHandler TreasureHandler => EndlessTreasureHandler.Current!;

    public override bool CanContainUnlimitedEnergyReward => true;

    public override string GetNameForAnalytics() => _nameForAnalytics;

    /// <param name="boughtStep">
    /// A step that was paid for while the popup was closed. It is shown first, and claimed while the player watches.
    /// </param>
    public void Initialize(RewardBundleData? boughtStep = null)
    {
        PopupDetailForAnalytics = EndlessTreasureHandler.GetNextPackageToBuy()?.GetProductId() ?? "";
        _shownTrailEndTimeMs = TreasureHandler.TrailEndTimeMs;
        _nameForAnalytics = TreasureHandler.IsFashionTrail ? "endless_daduv" : "endless";
        _shownStepIndex = boughtStep == null ? TreasureHandler.CurrentStepIndex : ShownStepIndexAfterPurchase;
        // The count is read before the card is added, so the first card is unlocked and the rest
        // are locked. Zip stops at the shorter list: with three slots and a bought step, the
        // bought step and two upcoming ones are shown, and the third upcoming step arrives through
        // AddCardToLastSlot.
        foreach (var (step, slot) in GetStepsToShow(boughtStep).Zip(StepCardSlots))
            _stepCards.Add(CreateStepCard(step, isLocked: _stepCards.Count > 0, slot));
        Countdown.UpdateCountdownText(Math.Max(0, TreasureHandler.TrailEndTimeMs - DateUtils.GetCurrentUnixMilliseconds()));
        if (!TreasureHandler.IsFashionTrail)
            RunOrClose(PlayStepCardEntranceAnimation());
    }

    private List<RewardBundleData> GetStepsToShow(RewardBundleData? boughtStep)
    {
        // OfType drops the nulls that GetUpcomingStep returns when the trail has no step that far
        // ahead.
        List<RewardBundleData> steps =
        [
            .. Enumerable.Range(0, StepCardSlots.Count).Select(TreasureHandler.GetUpcomingStep).OfType<RewardBundleData>(),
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
        if (!_isAnimatingStepCards)
            Close();
    }

    internal void ClaimOrBuyStep(EndlessTreasureStepCard card)
    {
        // The cycle check keeps a card of an old cycle from claiming or buying a step of the new
        // one.
        if (_isAnimatingStepCards || card != _stepCards[0] || TreasureHandler.TrailEndTimeMs != _shownTrailEndTimeMs)
            return;
        // A step with neither a package nor the free product ID can't be obtained, so the click
        // gives a warning.
        if (card.Package != null)
            BuyStep(card, card.Package.GetProductId());
        else if (card.IsFree)
            _claimedRewards.Add(TreasureHandler.ClaimRewardsOfFreeStep());
        else
            ShopHelper.ShowWarningAtNode(card.PurchaseButton.Node, "key_notready");
    }

    protected override void UpdateEveryFrame()
    {
        bool isShownCycleCurrent = TreasureHandler.TrailEndTimeMs == _shownTrailEndTimeMs;
        // Once the handler has moved to another cycle, the remaining time counts as 0, which
        // closes the popup below.
        long remainingMs = isShownCycleCurrent ? _shownTrailEndTimeMs - DateUtils.GetCurrentUnixMilliseconds() : 0;
        Countdown.UpdateCountdownText(Math.Max(0, remainingMs));
        if (_isAnimatingStepCards || !IsOpeningAnimationFinished || PopupManager.FindPopupInTopLayer<BasePopup>() != this)
            return;
        // The step change is tested before IsActive, so the card of the final step still plays its
        // exit before the popup closes.
        if (remainingMs < 1)
            OnCloseClicked();
        else if (TreasureHandler.CurrentStepIndex != _shownStepIndex)
            RunOrClose(PlayStepChangeAnimation());
        else if (!TreasureHandler.IsActive)
            OnCloseClicked();
    }

    private static void BuyStep(EndlessTreasureStepCard card, string productId)
    {
        var store = IAPController.Instance!;
        var isPurchasable = store.CanPurchaseOrShowWarning(productId, card.PurchaseButton.Node);
        // The outcome isn't handled here. The card stays until UpdateEveryFrame sees a new step
        // index.
        if (isPurchasable)
            store.PurchaseProcess.StartPurchase(new(productId, IsOnHomeScreen: true, IsFromEndlessOffer: true));
    }

    private EndlessTreasureStepCard CreateStepCard(RewardBundleData step, bool isLocked, Node cardSlot)
    {
        // A step that isn't free gets the paid view, even if no package is found for it.
        var viewName = step.ProductId == EndlessTreasureTrail.FreeStepProductId ? FreeCardViewName : PaidCardViewName;
        var card = ViewFactory.Create<EndlessTreasureStepCard>(viewName, cardSlot);
        card.Initialize(step, isLocked, this);
        return card;
    }

    /// <summary>Moves the cards in from the side. Used only on the standard trail.</summary>
    private async Task PlayStepCardEntranceAnimation()
    {
        // Set before the first await, so that clicks are already ignored while the popup is
        // opening.
        _isAnimatingStepCards = true;
        _stepCards.ForEach(card => card.Node.SetActive(false));
        await WaitUntilOpeningAnimationFinished();
        foreach (var card in _stepCards)
        {
            card.Node.SetActive(true);
            card.Node.AnchoredPosition = new(Screen.Width, 0);
            _ = card.Node.MoveToAnchoredPosition(Vector2.Zero, StepCardSlideSeconds).SetEase(Ease.OutBack);
            // The wait is much shorter than a slide, so the slides overlap. Three cards start at
            // 0, 0.03 and 0.06 seconds, and the flag clears after about 3 × 0.03 + 0.32 = 0.41
            // seconds.
            await Async.Delay(SecondsBetweenStepCardEntrances, DestroyToken);
        }
        await Async.Delay(StepCardSlideSeconds, DestroyToken);
        _isAnimatingStepCards = false;
    }

    private async Task PlayStepChangeAnimation()
    {
        // Released when the method is left, also if a wait is cancelled.
        using var hold = InputBlocker.Block(this);
        _isAnimatingStepCards = true;
        // Stored before the animation, so a further change of the index during it still differs
        // afterwards and starts another round.
        _shownStepIndex = TreasureHandler.CurrentStepIndex;
        await RemoveCardOfClaimedStep();
        await MoveCardsToNextSlots();
        // No card is left if the claimed step was the last of the trail.
        _stepCards.FirstOrDefault()?.Unlock();
        await AddCardToLastSlot();
        _isAnimatingStepCards = false;
    }

    private async Task RemoveCardOfClaimedStep()
    {
        var claimedCard = _stepCards[0];
        _stepCards.RemoveAt(0);
        // The rewards move to the parent of the slots, so they don't shrink with the card.
        await claimedCard.AnimateRewardsOutOfCard(StepCardSlots[0].Parent!);
        await claimedCard.PlayDisappearAnimation().WaitForEnd(DestroyToken);
        claimedCard.Node.Destroy();
    }

    private async Task MoveCardsToNextSlots()
    {
        foreach (var (slotIndex, card) in _stepCards.Index())
        {
            // Keeping the world transform leaves the card where it is on screen, so it slides into
            // the new slot instead of jumping.
            card.Node.SetParent(StepCardSlots[slotIndex], keepWorldTransform: true);
            _ = card.Node.MoveToAnchoredPosition(Vector2.Zero, StepCardSlideSeconds);
        }

        await Async.Delay(StepCardSlideSeconds, DestroyToken);
    }

    private async Task AddCardToLastSlot()
    {
        // The handler has already advanced, so this offset from the new current step belongs to
        // the last slot.
        var newStep = TreasureHandler.GetUpcomingStep(StepCardSlots.Count - 1);
        if (newStep != null)
        {
            var newCard = CreateStepCard(newStep, isLocked: true, StepCardSlots[^1]);
            _stepCards.Add(newCard);
            await AnimationPreset.GetByName("Arrive").StartAnimation(newCard.Node).WaitForEnd(DestroyToken);
        }
    }
}
