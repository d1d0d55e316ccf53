/*
 * Sets up the season track popup, creates its rows and handles claiming, offers and closing.
 * Initialize reads the saved flags, shows the state the player saw last time, builds the rows from
 * it and then starts the animation that leads to the current state. Rows and tiles refer back to
 * this popup for the theme, the shown phase and claims. Claimed rewards are queued in
 * SeasonPassHandler and fly when the popup closes, which also happens by itself once the season
 * has ended.
 */
namespace RibbonRoom;

/// <summary>
/// Shows the season's track: one row for each phase (level of the season pass), with free rewards on one side and rewards for pass holders
/// on the other.
/// </summary>
public sealed partial class SeasonPassTrackPopup : BasePopup, ISeasonPopup
{
    public Figure HeaderAnimation = null!;
    public Picture BodyBackground = null!;
    public Picture BodyGradient = null!;
    public Picture HeaderBar = null!;
    public Picture HeaderBarGradient = null!;
    public Label SeasonPassNameText = null!;
    public FeatureCountdownView Countdown = null!;
    public ScrollView TrackScrollView = null!;
    public Node InfoIcon = null!;

    /// <summary>
    /// Index 0 is the free phase and index n is phase n. Other code uses phase numbers as indexes,
    /// so the order must not change.
    /// </summary>
    private readonly List<SeasonPassTrackRow> _rowsByPhaseNumber = [];
    /// <summary>
    /// Stays null in a season without paid rewards.
    /// </summary>
    private SeasonPassBonusBankRow? _bankRow;
    private bool _isFirstOpeningInSeason,
        _hasNewlyBoughtPass;

    public Season Season { get; private set; } = null!;

    /// <summary>The current phase as the rows show it, which is lower than the actual one during the animation.</summary>
    public int ShownPhaseNumber { get; private set; }

    /// <summary>True after the purchase of a pass, until the animation has unlocked the rewards.</summary>
    public bool ArePaidRewardsLockedUntilAnimation { get; private set; }

    public override bool CanContainUnlimitedEnergyReward => true;

    internal SavedSeasonEntity SavedSeasonProgress => Season.SavedSeasonProgress;

    internal SeasonTrackConfig TrackConfig => Season.TrackConfig;

    internal SeasonTheme Theme => Season.Theme;

    /// <summary>
    /// With 120 points in total and 30 of them waiting, the popup opens at 90 and animates the
    /// rest.
    /// </summary>
    private int PreviouslyShownPoints => SavedSeasonProgress.Point - SavedSeasonProgress.WaitingPopupPoint;

    public override bool FillsScreen => true;

    public override string GetNameForAnalytics()
    {
        var passName = "default";
        if (SavedSeasonProgress.IsPaidSuper)
            passName = "super";
        else if (SavedSeasonProgress.IsPaid)
            passName = "gold";
        return $"seasonpass_main_{passName}_{(CurrentGame.IsBoardShown ? "board" : "meta")}";
    }

    public static void OpenTrackPopup(Season season)
    {
        if (!PopupManager.IsPopupActive<SeasonPassTrackPopup>())
            PopupManager.Open<SeasonPassTrackPopup>(popup => popup.Initialize(season));
    }

    public void Initialize(Season season)
    {
        Season = season;
        // Both flags are copied before MarkSeasonAndPassAsShown changes the saved values; read
        // after it, they would always be false.
        _isFirstOpeningInSeason = !SavedSeasonProgress.IsOpenedBefore;
        _hasNewlyBoughtPass = SavedSeasonProgress.IsPaidAnimationWaiting;
        MarkSeasonAndPassAsShown();

        // Set before CreateRows, because each row uses it at once for its divider and its
        // completed state.
        ShownPhaseNumber = TrackConfig.GetPhaseNumberAtPoints(PreviouslyShownPoints);
        ArePaidRewardsLockedUntilAnimation = _hasNewlyBoughtPass;
        ShowTheme();
        ShowPassOfferOrOwnedPass();
        ShowProgressInPhase(PreviouslyShownPoints);
        CreateRows();
        PopupDetailForAnalytics = season.GetPassPackage(SeasonPassType.GoldPass)?.GetProductId() ?? "";
        // Comes last, because the sequence needs the rows, the bar and the scroll content to
        // exist.
        RunOrClose(AnimateNewProgress());
    }

    private void MarkSeasonAndPassAsShown()
    {
        SavedSeasonProgress.IsOpenedBefore = true;
        SavedSeasonProgress.IsPaidAnimationWaiting = false;
        if (_isFirstOpeningInSeason)
            EventBus<HomeScreenEvents.ActiveSeasonChanged>.Raise(new());
        // Saves only if one of the flags really changed, so an ordinary opening causes no save
        // request here.
        if (_isFirstOpeningInSeason || _hasNewlyBoughtPass)
            EventRaiser.RequestPlayerDataSave();
    }

    public void OnPassOfferClicked()
    {
        // Checked again at the click, because the offer may have ended since the panel was drawn.
        if (Season.IsPassForSale)
            SeasonPassOfferPopup.OpenOffer(Season, AnalyticsEvents.AnalyticsReasonPrefix.HomeScreen.Text);
    }

    public void OnInfoClicked() => PopupManager.Open<SeasonPassInfoPopup>(popup => popup.Initialize(Season));

    public override void OnCloseClicked()
    {
        // Tutorials that could not open yet, for example because the track was still scrolling, stay pending until the next opening.
        if (IsReadyForTutorials && Tutorials.CanTopicStart(TutorialStepId.SeasonIcon))
            EndTutorials();
        Close();
        // SeasonPassHandler is not updated on event boards, so the flight is started here.
        SeasonPassHandler.Current?.FlyQueuedRewards();
    }

    /// <summary>
    /// Returns null if the season granted nothing, and then nothing is queued.
    /// </summary>
    internal GrantedRewards? ClaimReward(SeasonTrackPhaseConfig phase, bool isPaidPassReward)
    {
        var grantedRewards = Season.ClaimReward(phase, isPaidPassReward);
        if (grantedRewards != null)
            SeasonPassHandler.Current?.QueueRewardsForFlight(grantedRewards);
        return grantedRewards;
    }

    protected override void UpdateEveryFrame()
    {
        Countdown.UpdateCountdownText(Season.RemainingMs);
        // The season's end popups can't open before the track is closed.
        if (Season.HasSeasonEnded && IsOpeningAnimationFinished)
            OnCloseClicked();
    }

    private void ShowTheme()
    {
        HeaderAnimation.Data = FigureData.Get(Theme.HeaderAnimation);
        HeaderAnimation.PlayClip("idle", loop: true);
        // Not every header has this clip. It plays on track 1, so it runs along with "idle"
        // instead of replacing it.
        if (HeaderAnimation.HasClip("flutter"))
            HeaderAnimation.PlayClip("flutter", loop: true, track: 1);
        BodyBackground.Color = Theme.MainDarkColor;
        BodyGradient.Color = Theme.MainLightColor;
        HeaderBar.Color = Theme.HeaderbarColor1;
        HeaderBarGradient.Color = Theme.HeaderbarColor2;
        SeasonPassNameText.Text = Season.GetSeasonText("season_pass_season_title");
        Countdown.UpdateCountdownText(Season.RemainingMs);
    }

    private void CreateRows()
    {
        var content = TrackScrollView.Content;
        ViewFactory
            .Create<SeasonPassHeaderRow>(Season.HasPaidRewards ? "SeasonPassFirstRow" : "SeasonPassFirstRowFree", content)
            .Initialize(this);
        // Putting the free phase in front is what makes list indexes equal phase numbers.
        foreach (var phase in TrackConfig.Phases.Prepend(TrackConfig.FreePhase))
        {
            var row = ViewFactory.Create<SeasonPassTrackRow>(
                Season.HasPaidRewards ? "SeasonPassPhaseRow" : "SeasonPassPhaseRowFree",
                content
            );
            row.Initialize(this, phase);
            _rowsByPhaseNumber.Add(row);
        }

        if (!Season.HasPaidRewards)
            return;
        _bankRow = ViewFactory.Create<SeasonPassBonusBankRow>("SeasonPassBonusBankRow", content);
        _bankRow.Initialize(this);
    }
}
