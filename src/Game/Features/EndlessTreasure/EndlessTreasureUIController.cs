namespace RibbonRoom;

/// <summary>The trail from the open step on. It follows the player's place, whether she takes a gift or buys.</summary>
public sealed class EndlessTreasureUIController : BasePopup
{
    private const float SlideSeconds = 0.32f,
        GlideInterval = 0.03f;
    private const int NotShown = int.MinValue;

    public CountdownBackgroundController Clock = null!;

    /// <summary>Where the cards lie, in the order of the trail.</summary>
    public List<Node> Places = [];

    public string Card = "";

    private readonly List<EndlessOfferController> _cards = [];
    private readonly List<GrantedRewards> _earned = [];
    private int _shownIndex;

    /// <summary>The cycle that the cards belong to. The trail goes over to the next one before the popup hears of it.</summary>
    private long _cycleEnd;
    private string _name = "";
    private bool _isMoving;

    private static EndlessTreasureOfferHandler Trail => EndlessTreasureOfferHandler.Current!;

    public override bool GrantsUnlimitedEnergy => true;

    public override string GetName() => _name;

    /// <param name="taken">A step that was paid for in the meantime. It comes first, and goes before the player's eyes.</param>
    public void Initialize(EndlessTreasureOfferData? taken = null)
    {
        Detail = EndlessTreasureOfferHandler.GetTargetPackage()?.GetPlatformBasedPackageID() ?? "";
        (_cycleEnd, _name) = (Trail.CycleEnd, Trail.IsFashionActive ? "endless_daduv" : "endless");
        _shownIndex = taken is null ? Trail.EndlessIndex : NotShown;
        List<EndlessTreasureOfferData> steps =
        [
            .. Enumerable.Range(0, Places.Count).Select(Trail.GetStep).OfType<EndlessTreasureOfferData>(),
        ];
        if (taken != null)
            steps.Insert(0, taken);
        foreach (var (index, (step, place)) in steps.Zip(Places).Index())
            _cards.Add(InstantiateOffer(step, index > 0, place));
        Clock.SetCountdown(Math.Max(0, Trail.CycleEnd - DateUtils.CurrentMillisecond()));
        if (!Trail.IsFashionActive)
            GlideIn().Forget();
    }

    /// <summary>What was given flies once the trail no longer hides the counters.</summary>
    public override void OnPopupClosed()
    {
        base.OnPopupClosed();
        if (_earned.Count > 0)
            GrantedRewards.Join(_earned).Fly();
    }

    public override void ClosePopupClick()
    {
        if (!_isMoving)
            Close();
    }

    internal void Take(EndlessOfferController card)
    {
        if (_isMoving || card != _cards[0] || Trail.CycleEnd != _cycleEnd)
            return;
        if (card.Package is { } package)
        {
            if (IAPController.Instance!.IsPurchasableThrowWarning(package.GetPlatformBasedPackageID(), card.PurchaseButton.Node))
            {
                IAPController.Instance?.Buy(new(package.GetPlatformBasedPackageID(), IsMeta: true, IsEndless: true));
            }
        }
        else if (card.IsFree)
            _earned.Add(Trail.Claim());
        else
            ShopHandler.Warn(card.PurchaseButton.Node, "key_notready");
    }

    protected override void UpdateTick()
    {
        long remaining = Trail.CycleEnd == _cycleEnd ? _cycleEnd - DateUtils.CurrentMillisecond() : 0;
        Clock.SetCountdown(Math.Max(0, remaining));
        if (_isMoving || !IsOpeningAnimationFinished || PopupManager.GetLastActivePopup<BasePopup>() != this)
            return;
        if (remaining >= 1 && Trail.EndlessIndex != _shownIndex)
            OfferObtained().Forget();
        else if (remaining < 1 || !Trail.IsActive)
            ClosePopupClick();
    }

    private EndlessOfferController InstantiateOffer(EndlessTreasureOfferData step, bool isLocked, Node place)
    {
        var card = Views.Create<EndlessOfferController>(Card, place);
        card.Initialize(step, isLocked, this);
        return card;
    }

    /// <summary>Down the standard trail the cards come in from the side.</summary>
    private async Task GlideIn()
    {
        _isMoving = true;
        _cards.ForEach(card => card.Node.SetActive(false));
        await WaitUntilOpeningAnimationFinished();
        foreach (var card in _cards)
        {
            card.Node.SetActive(true);
            card.Node.AnchoredPosition = new(Screen.Width, 0);
            _ = card.Node.MoveAnchored(Vector2.Zero, SlideSeconds).With(Ease.OutBack);
            await Async.Delay(GlideInterval, Life);
        }
        await Async.Delay(SlideSeconds, Life);
        _isMoving = false;
    }

    /// <summary>The taken card leaves, the others move up, and the next gift comes into view.</summary>
    private async Task OfferObtained()
    {
        using var hold = ScreenInput.Hold(this);
        (_isMoving, _shownIndex) = (true, Trail.EndlessIndex);
        var taken = _cards[0];
        _cards.RemoveAt(0);
        await taken.ProcessRewards(Places[0].Parent!);
        await taken.Leave().Wait(Life);
        taken.Node.Destroy();

        foreach (var (place, card) in _cards.Index())
        {
            card.Node.SetParent(Places[place], keepWorld: true);
            _ = card.Node.MoveAnchored(Vector2.Zero, SlideSeconds);
        }

        await Async.Delay(SlideSeconds, Life);
        _cards.FirstOrDefault()?.Unlock();
        if (Trail.GetStep(Places.Count - 1) is { } step)
        {
            var last = InstantiateOffer(step, isLocked: true, Places[^1]);
            _cards.Add(last);
            await AnimationLoop.Named("Arrive").StartAnim(last.Node).Wait(Life);
        }
        _isMoving = false;
    }
}
