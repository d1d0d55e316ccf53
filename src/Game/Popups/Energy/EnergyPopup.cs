/*
 * Runs the energy popup from opening to countdown for the board that is shown, either with the
 * player's normal energy or with an event's own. Initialize takes the board through SetBoard
 * first, because the refills, the offers and the countdown all read it. The refill buttons stay
 * disabled until OnOpened runs after the opening animation. From then on UpdateEveryFrame keeps
 * the countdown current, until a refill sets _hasRefilledEnergy and the popup only waits to close.
 */
namespace RibbonRoom;

/// <summary>Sells energy for gems, or gives a smaller amount for watching an ad.</summary>
public partial class EnergyPopup : BasePopup, IReopensAfterShop, IEventThemed, IEventReceiver<HomeScreenEvents.DayChanged>
{
    private const float OfferSpacing = 44;

    public Node Panel = null!;
    public AnimationPreset AppearAnimation = null!,
        CloseAnimation = null!;
    public Label RefillAmountText = null!,
        RefillGemPriceText = null!,
        NextRefillPriceText = null!,
        AdEnergyAmountText = null!,
        EnergyCountdownText = null!;
    public Picture EnergyImage = null!;
    public List<Picture> EventEnergyPictures = [];
    public Node GemButtonGlow = null!,
        GemPricePanel = null!,
        FreeRefillText = null!,
        AdRefillPanel = null!,
        EnergyCountdownIcon = null!;
    public ShopPackageView EnergyPack = null!;
    public Node Frame = null!;
    public Button GemRefillButton = null!,
        AdRefillButton = null!,
        CloseButton = null!;

    /// <summary>
    /// Takes the place of the seconds while the energy is full, so that the change to and from full
    /// counts as a change of the countdown.
    /// </summary>
    private const long NoCountdown = -1;

    private PlayerSave _playerSave = null!;
    /// <summary>
    /// Null until Initialize has run. UpdateEveryFrame and OnEvent check this, and the other
    /// members rely on it being set.
    /// </summary>
    private BoardData _boardData = null!;
    private BoardWeekEntity? _boardWeekEntity;
    /// <summary>
    /// _isReopenedAfterShop keeps the starter pack from being offered on closing.
    /// _hasRefilledEnergy is set once and never reset, as the popup closes after a refill.
    /// </summary>
    private bool _isFreeRefillTutorial,
        _isOnHomeScreen,
        _isOpenedByPlayer,
        _isReopenedAfterShop,
        _hasRefilledEnergy;
    /// <summary>
    /// The values last shown on the buttons, which are also the ones charged and granted.
    /// </summary>
    private int _refillGemPrice,
        _adEnergyAmount;
    /// <summary>
    /// The start value differs from NoCountdown too, so the first update writes the texts even if
    /// the energy is full.
    /// </summary>
    private long _energyCountdownSeconds = long.MinValue;
    /// <summary>
    /// Sum of the heights of the offers shown so far, each with its spacing. An offer of height 200
    /// adds 244, and the next one is placed that much lower.
    /// </summary>
    private float _shownOffersHeight;

    /// <summary>True if the visible board belongs to an event with its own energy.</summary>
    public bool UsesEventTheme => CurrentGame.ShownBoardData.UsesEventEnergy();

    private UserEntity User => _playerSave.User;
    private bool UsesEventEnergy => _boardData.UsesEventEnergy();
    /// <summary>
    /// False on boards with normal energy, even if they have an event entity. The entity must exist
    /// where the event has its own energy.
    /// </summary>
    private bool HasEventEnded => UsesEventEnergy && _boardWeekEntity!.HasEndTimePassed();
    private int CurrentEnergy => UsesEventEnergy ? _boardWeekEntity!.GetEventEnergy() : User.Energy;

    public override string GetNameForAnalytics() => "energy";

    public override bool ClosesAfterPurchase() => true;

    /// <summary>
    /// Queues a new popup instead of showing this one again, and marks it as reopened.
    /// </summary>
    public void ScheduleReopeningAfterShop() =>
        PopupManager.OpenWhenIdle<EnergyPopup>(popup => popup.Initialize(isReopenedAfterShop: true));

    public static void Open(bool isAutomatic = false)
    {
        // Does nothing if an energy popup is already open, so repeated requests do not stack.
        if (!PopupManager.IsPopupActive<EnergyPopup>())
            PopupManager.Open<EnergyPopup>(popup => popup.Initialize(), isAutomatic: isAutomatic);
    }

    public void Initialize(bool isReopenedAfterShop = false)
    {
        _isReopenedAfterShop = isReopenedAfterShop;
        _isOpenedByPlayer = !IsOpenedAutomatically;
        _isOnHomeScreen = !CurrentGame.IsBoardShown;
        // Must come before the steps below, which read _boardData, _playerSave and the tutorial
        // flag.
        SetBoard(CurrentGame.ShownBoard!);

        GemRefillButton.Clicked += OnRefillWithGemsClicked;
        AdRefillButton.Clicked += OnRefillWithAdClicked;
        CloseButton.Clicked += OnCloseClicked;
        // Prevents a refill while the panel is still moving in. The close button is not affected
        // and works from the start.
        SetRefillButtonsEnabled(isEnabled: false);
        OpeningFinished += OnOpened;

        if (UsesEventEnergy)
            EventEnergyPictures.ForEach(picture => picture.Sprite = _boardData.EnergyShopSprite);
        ShowRefillForGems();
        ShowRefillForAd();
        // Comes before the offers of other features, because those are placed below the height
        // that the energy pack has added to the frame.
        ShowEnergyPack();
        ShowOffersOfOtherFeatures();
        var passForBanner = CurrentGame.Season?.GoldPassForSale;
        PopupDetailForAnalytics = passForBanner?.GetProductId() ?? "";
    }

    private void SetBoard(BoardController board)
    {
        _playerSave = board.PlayerSave;
        _boardData = board.BoardData;
        _boardWeekEntity = board.EventEntity;
        // The first refill is free if the player has no energy left, even if the player has closed its tutorial twice.
        _isFreeRefillTutorial =
            !board.Tutorial.IsStepDone(TutorialStepId.FreeRefill) && !board.IsEventBoard && CurrentGame.Player!.User.Energy <= 0;
    }

    public override TweenSequence CreateOpeningAnimation()
    {
        // The sound belongs to running out of energy, so it is left out if the player has opened
        // the popup.
        if (!_isOpenedByPlayer)
            SoundEffects.Play(SoundController.Sounds.OutOfEnergyMainPopupArrival);
        // Starts the panel away from its place by its own height plus half the screen: a height of
        // 800 on a screen of 1600 gives 1600. AppearAnimation then moves it in.
        Panel.AnchoredPosition = new(0, Panel.Size.Y + Screen.Size.Y / 2);
        return Tween.CreateSequence(Node).Append(Node.ScaleTo(1, 0)).Append(AppearAnimation.StartAnimation(Panel));
    }

    /// <summary>Updates the offers on a new day, because the refill price and the number of ads are reset.</summary>
    public void OnEvent(HomeScreenEvents.DayChanged e)
    {
        // The event can arrive before Initialize. The free refill has no price or ads to update,
        // and after a refill the popup is closing.
        if (_boardData == null || _isFreeRefillTutorial || _hasRefilledEnergy)
            return;
        ShowRefillForGems();
        ShowRefillForAd();
    }

    protected override void UpdateEveryFrame()
    {
        // After a refill, the popup is already closing, so its texts are no longer updated.
        if (_boardData == null || _hasRefilledEnergy)
            return;
        // The energy pack would be useless after the event.
        if (EnergyPack.Node.Active && HasEventEnded)
            Close();
        else
            UpdateEnergyCountdown();
    }

    private void UpdateEnergyCountdown()
    {
        var nextRefillTime = UsesEventEnergy ? _boardWeekEntity!.GetNextEnergyRefillTimeMs() : User.NextEnergyUpdatesAt;
        var isFull = CurrentEnergy >= _boardData.GetMaxEnergy();
        var seconds = isFull ? NoCountdown : EnergyCountdown.GetSecondsUntil(nextRefillTime);
        // Called every frame, but the texts are only written when the whole second changes or the
        // energy becomes full or stops being full. At full energy the value stays -1, so they are
        // written once.
        if (seconds == _energyCountdownSeconds)
            return;
        _energyCountdownSeconds = seconds;
        // The title follows the energy and not the countdown, so it can change from "out of
        // energy" to "more energy" while the popup is open.
        TitleText!.Text = LocalizedTexts.Get(CurrentEnergy > 0 ? "key_moreenergy" : "key_outofenergy");
        EnergyCountdownIcon.SetActive(!isFull);
        EnergyCountdownText.Text = isFull
            ? LocalizedTexts.Get("key_energy_full")
            : Localizer.GetText("key_energy_next", TimeFormatter.GetDurationText(seconds));
    }

    private void OnOpened()
    {
        SetRefillButtonsEnabled(isEnabled: true);
        // In the tutorial, the step points at the button, so the glow and the gem counter are left
        // out. The refill costs no gems.
        if (_isFreeRefillTutorial)
        {
            Tutorials.RequestStepPointingAtButton(TutorialStepId.FreeRefill, Node);
            return;
        }

        GemButtonGlow.SetActive(true);
        AnimationPreset.GetByName("PopIn").StartAnimation(GemButtonGlow);
        ShowGemCounterAboveBackground();
    }
}
