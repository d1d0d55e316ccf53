/*
 * Initialize copies the shown board's entities and data into fields, and the gem offer, clip
 * offer, pack and feature strips are all built from these. The refill buttons stay disabled until
 * the opening animation ends and OnArrived enables them. UpdateTick then keeps the countdown
 * current, and a change of day recalculates price and clips. A successful refill sets _isRefilled,
 * which freezes the display while the popup closes. Events with their own energy use the event
 * entity for amount and timing, other boards use the player.
 */
namespace RibbonRoom;

/// <summary>Sells energy: a full refill for gems, dearer each time that day, or a little for watching a clip.</summary>
public partial class EnergyPopup : BasePopup, IReturnsAfterShop, IEventDressed, IEventReceiver<MetaEvent.DayChanged>
{
    private const float PackGap = 44;

    public Node Panel = null!;
    public AnimationLoop ArrivalLoop = null!,
        CloseLoop = null!;
    public Label RefillAmountText = null!,
        RefillGemAmountText = null!,
        RewardedAmountText = null!,
        NextEnergyText = null!;
    public Picture EnergyImage = null!;
    public List<Picture> EnergyPictures = [];
    public Node GemHalo = null!,
        GemBase = null!,
        FreeText = null!,
        AdRefillParent = null!,
        NextEnergyClock = null!;
    public PackageView Pack = null!;
    public Node Frame = null!;
    public Button GemRefillBtn = null!,
        AdRefillBtn = null!,
        CloseButton = null!;

    private BoardEntity _boardEntity = null!;
    private BoardData _boardData = null!;
    private EventEntity? _eventEntity;
    private bool _tutorial,
        _isMeta,
        _isUserClick,
        _isWaitingPopupState,
        _isRefilled;
    private int _refillPrice,
        _rewardedEnergyGainAmount;
    /// <summary>
    /// Starts at a value that no countdown gives, so the first tick writes the texts even when
    /// energy is full and seconds is -1.
    /// </summary>
    private long _shownSeconds = long.MinValue;
    /// <summary>
    /// Total height, gaps included, of what MakeRoom has added so far; it is also the offset of the
    /// next strip.
    /// </summary>
    private float _stripsHeight;

    /// <summary>An event that spends the player's own energy sells it in the usual look.</summary>
    public bool WearsEventDress => CurrentGame.ShownBoardData.HasOwnEnergy();

    private UserEntity User => _boardEntity.User;
    private bool UsesEventEnergy => _boardData.HasOwnEnergy();
    /// <summary>
    /// A pack for an event's own energy is of no use once the event is over. Other packs don't go
    /// stale.
    /// </summary>
    private bool IsPackStale => UsesEventEnergy && _eventEntity!.IsTimeUp();
    private int Energy => UsesEventEnergy ? _eventEntity!.GetSpecialEnergy() : User.Energy;

    /// <summary>The price after so many paid refills. Each step is cut to whole gems before the next.</summary>
    public static int GetRefillPrice(BalanceEnergyRefillCostModel cost, int paidRefills)
    {
        // A CostStepLimit of 0 means no limit. With a cost of 10, a multiplier of 1.5 and a limit
        // of 3, five paid refills count as 3 steps: 10, 15, 22 (cut from 22.5), 33.
        var steps = cost.CostStepLimit == 0 ? paidRefills : Math.Min(cost.CostStepLimit, paidRefills);
        var price = cost.InitialCost;
        // The product is capped as a double before the cast, so it can't overflow an int, and the
        // loop stops once the cap is reached.
        for (var i = 0; i < steps && price < int.MaxValue; i++)
            price = (int)Math.Min(price * cost.Multiplier, (double)int.MaxValue);
        return price;
    }

    public override string GetName() => "energy";

    public override bool ShouldDismissPopupWhenPurchaseSuccess() => true;

    /// <summary>
    /// The waiting flag keeps ClosePopupClick from offering the starter pack when this second popup
    /// closes.
    /// </summary>
    public void OpenAgainLater() => PopupManager.OpenLater<EnergyPopup>(popup => popup.Initialize(isWaitingPopupState: true));

    public static void Open(bool byItself = false)
    {
        if (!PopupManager.IsPopupActive<EnergyPopup>())
            PopupManager.Open<EnergyPopup>(popup => popup.Initialize(), byItself: byItself);
    }

    public void Initialize(bool isWaitingPopupState = false)
    {
        // A board must be set as shown, even when the popup opens at home, since everything below
        // is read from it.
        var board = CurrentGame.ShownBoard!;
        (_isMeta, _isWaitingPopupState, _isUserClick) = (!CurrentGame.IsBoardShown, isWaitingPopupState, !CameByItself);
        // The gift is for the moment when she can't go on without it.
        _tutorial = Lessons.IsPending(TutorialIndex.FreeRefill) && !board.IsEventBoard && CurrentGame.Player!.User.Energy <= 0;
        (_boardEntity, _boardData, _eventEntity) = (board.BoardEntity, board.BoardData, board.EventEntity);
        GemRefillBtn.Clicked += GemRefillClicked;
        AdRefillBtn.Clicked += RewardedRefillClicked;
        CloseButton.Clicked += ClosePopupClick;
        ArrangeButtonClicks(clickable: false);
        OnOpeningAnimationComplete += OnArrived;

        if (UsesEventEnergy)
            EnergyPictures.ForEach(picture => picture.Sprite = _boardData.EnergyOnSale);
        // These need the fields set above. ShowPack comes before ShowFeatureStrips because the
        // strips are stacked below the space that the pack takes.
        ShowGemOffer();
        ShowAdOffer();
        ShowPack();
        ShowFeatureStrips();
        Detail = CurrentGame.Season?.GoldPassOnOffer?.GetPlatformBasedPackageID() ?? "";
    }

    public override Sequence GetOpeningAnimation()
    {
        // The sound is for a popup that came by itself, not for one the player asked for.
        if (!_isUserClick)
            SoundRaiser.Raise(SoundController.Sounds.OutOfEnergyMainPopupArrival);
        // Puts the panel above its resting place by its own height plus half the screen: 600 and
        // 2000 give 1600. ArrivalLoop starts from there.
        Panel.AnchoredPosition = new(0, Panel.Size.Y + Screen.Size.Y / 2);
        return Tween.Sequence(Node).Append(Node.ScaleTo(1, 0)).Append(ArrivalLoop.StartAnim(Panel));
    }

    /// <summary>Who has no energy left is offered some more, but nothing twice.</summary>
    public override void ClosePopupClick()
    {
        Close();
        if (_tutorial || !IAPController.TakesPayments)
            return;
        var (offers, isOut) = (MasterController.Instance.IAPController.IAPPackageManager, Energy == 0);
        // An event leads to its week offer whatever energy is left; the other two offers need the
        // energy to be exactly 0.
        if (_eventEntity != null)
            BoardWeekOfferPopup.TryOpen(
                isUserClick: false,
                $"{CurrentGame.ShownBoardData.EventData?.EventTag}_{ReportEvent.TriggerPrefix.Energy.Value}"
            );
        else if (isOut && offers.StarterPackActive() && !_isWaitingPopupState && PopupManager.Manners.NoteSeen(typeof(StarterPackPopup)))
            PopupManager.Open<StarterPackPopup>(popup => popup.Initialize(), byItself: true);
        // As a rule the popup itself has just shown it.
        else if (isOut && offers.OutOfEnergyPackActive() && !Pack.Node.Active)
            PopupManager.Open<OutOfEnergyPackPopup>(popup => popup.Initialize(), byItself: true);
    }

    /// <summary>The day begins with its first price and all its clips.</summary>
    public void OnEvent(MetaEvent.DayChanged e)
    {
        // The event can arrive before Initialize has set the board, and there is no offer to renew
        // in the tutorial or after a refill.
        if (_boardData == null || _tutorial || _isRefilled)
            return;
        ShowGemOffer();
        ShowAdOffer();
    }

    protected override void UpdateTick()
    {
        // What it says of the energy stays as it was while it leaves.
        if (_boardData == null || _isRefilled)
            return;
        // Closes the whole popup when the event ends while its pack is on show.
        if (Pack.Node.Active && IsPackStale)
        {
            Close();
            return;
        }
        var due = UsesEventEnergy ? _eventEntity!.GetNextEnergyUpdatesAt() : User.NextEnergyUpdatesAt;
        var isFull = Energy >= _boardData.GetMaxUserEnergy();
        // Full energy has no countdown, and -1 stands for it, so turning full also counts as a
        // change.
        var seconds = isFull ? -1 : BaseCollectableController.SecondsUntil(due);
        // The tick runs often, but the texts are rebuilt only when the number of seconds changes.
        if (seconds == _shownSeconds)
            return;
        _shownSeconds = seconds;
        TitleText!.Text = LocalizedTexts.Get(Energy > 0 ? "key_moreenergy" : "key_outofenergy");
        NextEnergyClock.SetActive(!isFull);
        NextEnergyText.Text = isFull ? LocalizedTexts.Get("key_energy_full") : Localizer.Text("key_energy_next", DurationText.Of(seconds));
    }

    private void ShowGemOffer()
    {
        var eventCost =
            _eventEntity == null ? null : MasterController.Instance.MasterFeatureHandler.BoardWeekHandler?.Current?.EnergyRefillConfig;
        // Without a cost table of the event's own, the general one applies, but the number of paid
        // refills is still the event's.
        _refillPrice = GetRefillPrice(
            eventCost ?? CurrentGame.Balance.BalanceEnergyRefillCost,
            _eventEntity?.CurrentEnergyPriceIndex ?? User.CurrentEnergyPriceIndex
        );
        RefillAmountText.Text = _boardData.GetMaxUserEnergy().ToString();
        RefillGemAmountText.Text = _refillPrice.ToString();
        GemBase.SetActive(!_tutorial);
        FreeText.SetActive(_tutorial);
    }

    private void ShowAdOffer()
    {
        var ads = CurrentGame.Balance.BalanceRewardedAdConfig;
        var watched = User.RewardedAdEntity.EnergyRefillAdCount;
        // Each clip watched moves one place along the list, and the last amount repeats: with 20,
        // 10, 5 the first clip gives 20, the second 10, and the third and later ones 5. Without an
        // active list the remote value is used.
        _rewardedEnergyGainAmount = ads is { Active: true, RewardedAdEnergyRewardList: { Count: > 0 } amounts }
            ? amounts[Math.Clamp(watched, 0, amounts.Count - 1)]
            : RemoteFeatures.RewardedEnergy.Value;
        RewardedAmountText.Text = $"+{_rewardedEnergyGainAmount}";
        // The daily cap counts only while the ad config is active.
        AdRefillParent.SetActive(!_tutorial && AdController.HasRewardedAds && (!ads.Active || watched < ads.EnergyRefillAdCap));
    }

    private void ShowPack()
    {
        var store = MasterController.Instance.IAPController;
        if (_tutorial || IsPackStale || !IAPController.TakesPayments || !store.IAPPackageManager.OutOfEnergyPackActive())
            return;
        if (store.IAPPackagesConfig.GetOutOfEnergyPackage() is not { } package)
            return;
        // The active node is also a signal: UpdateTick checks it for a stale pack, and
        // ClosePopupClick doesn't offer the pack again if it is on show.
        Pack.Node.SetActive(true);
        if (UsesEventEnergy)
            Pack.Board = _boardData;
        Pack.Initialize(package);
        MakeRoom(Pack.Node);
    }

    /// <summary>The energy of events is not sold by features.</summary>
    private void ShowFeatureStrips()
    {
        if (_tutorial || UsesEventEnergy)
            return;
        // Features that return null have no strip and are dropped by OfType.
        foreach (var view in CurrentGame.Features!.GetHandlers<IShopTileHandler>().Select(feature => feature.GetEnergyStrip()).OfType<string>())
        {
            var strip = Views.Create(view, Frame);
            (strip.AnchorMin, strip.AnchorMax) = (Pack.Node.AnchorMin, Pack.Node.AnchorMax);
            strip.Pivot = Pack.Node.Pivot;
            // Takes the pack's place if nothing was added before. After a pack 200 high, the first
            // strip sits 244 lower (200 plus the gap of 44); if that strip is 100 high, the next
            // sits 388 lower.
            strip.AnchoredPosition = Pack.Node.AnchoredPosition - new Vector2(0, _stripsHeight);
            MakeRoom(strip);
        }
    }

    private void MakeRoom(Node strip)
    {
        // The frame grows downwards; lifting the panel's contents by half of that keeps them in the middle.
        float room = strip.Size.Y + PackGap;
        _stripsHeight += room;
        Frame.Size += new Vector2(0, room);
        // Resizing grows the frame on both sides of its pivot. Moving it down by the share above
        // the pivot keeps the top edge still: with a pivot of 0.5 and 100 of room, that is 50.
        Frame.AnchoredPosition -= new Vector2(0, room * (1 - Frame.Pivot.Y));
        foreach (var part in Panel.Children)
            part.AnchoredPosition += new Vector2(0, room / 2);
    }

    private void OnArrived()
    {
        ArrangeButtonClicks(clickable: true);
        // The tutorial points at the free refill instead, so the halo and the gem counter are left
        // out.
        if (_tutorial)
        {
            TutorialController.Instance.HandButton(TutorialIndex.FreeRefill, Node);
            return;
        }

        GemHalo.SetActive(true);
        AnimationLoop.Named("PopIn").StartAnim(GemHalo);
        LiftGemCounter();
    }

    /// <summary>
    /// CloseButton is not included, so the popup can be closed while the refill buttons are
    /// disabled.
    /// </summary>
    private void ArrangeButtonClicks(bool clickable) => GemRefillBtn.Enabled = AdRefillBtn.Enabled = clickable;
}
