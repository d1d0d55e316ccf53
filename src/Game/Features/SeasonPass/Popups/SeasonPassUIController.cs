/*
 * Opens the season's track and holds what its rows, bank and header share. Open creates the popup
 * through PopupManager, and Initialize takes over the season, draws everything as the player last
 * saw it, builds the rows and starts Play, which catches up with new points and a new pass. Claims
 * go through Claim to the season, and their payments wait with SeasonPassHandler until
 * ClosePopupClick lets them fly.
 */
namespace RibbonRoom;

/// <summary>The season's track: a row for each phase, with a free present on one side and the pass holders' on the other.</summary>
public sealed partial class SeasonPassUIController : BasePopup, ISeasonPopup
{
    public Figure HeaderAnimation = null!;
    public Picture BodyDark = null!;
    public Picture BodyLight = null!;
    public Picture HeaderBar = null!;
    public Picture HeaderBarLight = null!;
    public Label SeasonPassNameText = null!;
    public CountdownBackgroundController Countdown = null!;
    public ScrollView Track = null!;
    public Node InfoIcon = null!;

    /// <summary>
    /// The free phase stands at index 0 and the others follow in the order of Rules.Phases. The
    /// replay uses phase numbers as indexes here, so nothing else may be added.
    /// </summary>
    private readonly List<SeasonPassPhaseItemUI> _rows = [];
    private SeasonPassBank? _bank;
    private bool _isFirstOpening,
        _isPassNew;

    public Season Season { get; private set; } = null!;

    /// <summary>The phase number that the rows show as reached. It lags behind while new points are played.</summary>
    public int ReachedPhase { get; private set; }

    /// <summary>A pass has been bought, and the player has yet to see the locks open.</summary>
    public bool IsLocked { get; private set; }

    public override bool GrantsUnlimitedEnergy => true;

    internal SeasonPassItemEntity Record => Season.Record;

    internal SeasonPassJsonData Rules => Season.Rules;

    internal SeasonContent Look => Season.Look;

    /// <summary>
    /// The points whose arrival was already shown: with 120 points and 30 waiting, the track opens
    /// at 90. PlayNewPoints sets the waiting ones to 0 at its end.
    /// </summary>
    private int OldPoints => Record.Point - Record.WaitingPopupPoint;

    public override bool FillsScreen => true;

    /// <summary>
    /// Super is asked first, because SetPass marks a super pass as paid too, and it would otherwise
    /// be named gold.
    /// </summary>
    public override string GetName() =>
        $"seasonpass_main_{(Record.IsPaidSuper ? "super" : Record.IsPaid ? "gold" : "default")}_{(CurrentGame.IsBoardShown ? "board" : "meta")}";

    public static void Open(Season season)
    {
        if (!PopupManager.IsPopupActive<SeasonPassUIController>())
            PopupManager.Open<SeasonPassUIController>(popup => popup.Initialize(season));
    }

    public void Initialize(Season season)
    {
        // Must come first, since Record, Rules and Look all read through Season. The two flags are
        // copied before the record is overwritten, because Play still needs their old values.
        Season = season;
        (_isFirstOpening, _isPassNew) = (!Record.IsOpenedBefore, Record.IsPaidAnimationWaiting);
        (Record.IsOpenedBefore, Record.IsPaidAnimationWaiting) = (true, false);
        if (_isFirstOpening)
            EventBus<MetaEvent.ActiveSeasonStatusChange>.Raise(new());
        if (_isFirstOpening || _isPassNew)
            EventBusRaiser.SaveBoard();

        (ReachedPhase, IsLocked) = (Rules.FindPhaseFromPoints(OldPoints), _isPassNew);
        ShowSeason();
        ShowPass();
        ShowProgress(OldPoints);
        // The rows are handed this controller, so ReachedPhase and IsLocked are set before. Play
        // in turn needs the rows, as it begins by scrolling to one of them.
        CreateRows();
        Detail = season.GetPackage(ShopSeasonPassPackage.SeasonPassPackageType.GoldPass)?.GetPlatformBasedPackageID() ?? "";
        Play().Forget();
    }

    public void GoldPassActivateClicked()
    {
        if (Season.SellsPass)
            SeasonPassOfferPopup.Open(Season, ReportEvent.TriggerPrefix.Meta.Value);
    }

    public void InfoIconClicked() => PopupManager.Open<SeasonPassInfoPopup>(popup => popup.Initialize(Season));

    public override void ClosePopupClick()
    {
        EndLessons();
        Close();
        // On an event's board nobody else looks after them.
        SeasonPassHandler.Current?.FlyPayments();
    }

    /// <summary>
    /// A null payment is returned as it is, and nothing is queued. Otherwise the caller gets the
    /// payment, and the handler, if there is one, keeps it to be shown later.
    /// </summary>
    internal GrantedRewards? Claim(SeasonPassPhaseData phase, bool withPass)
    {
        var payment = Season.Claim(phase, withPass);
        if (payment != null)
            SeasonPassHandler.Current?.ShowLater(payment);
        return payment;
    }

    /// <summary>
    /// When time runs out the popup leaves by the same way as on a click, so lessons end and
    /// payments fly. During the opening animation it waits.
    /// </summary>
    protected override void UpdateTick()
    {
        Countdown.SetCountdown(Season.RemainingTime);
        // The farewell takes its place.
        if (Season.IsOver && IsOpeningAnimationFinished)
            ClosePopupClick();
    }

    private void ShowSeason()
    {
        HeaderAnimation.Data = FigureData.Get(Look.HeaderAnimation);
        HeaderAnimation.Play("idle", loop: true);
        if (HeaderAnimation.HasClip("flutter"))
            HeaderAnimation.Play("flutter", loop: true, track: 1);
        (BodyDark.Color, BodyLight.Color) = (Look.MainDarkColor, Look.MainLightColor);
        (HeaderBar.Color, HeaderBarLight.Color) = (Look.HeaderbarColor1, Look.HeaderbarColor2);
        SeasonPassNameText.Text = Season.Text("season_pass_season_title");
        Countdown.SetCountdown(Season.RemainingTime);
    }

    private void CreateRows()
    {
        var content = Track.Content;
        Views.Create<SeasonPassHeaderRow>(Season.HasPassSide ? "SeasonPassFirstRow" : "SeasonPassFirstRowFree", content).Initialize(this);
        foreach (var phase in Rules.Phases.Prepend(Rules.FreePhase))
        {
            var row = Views.Create<SeasonPassPhaseItemUI>(Season.HasPassSide ? "SeasonPassPhaseRow" : "SeasonPassPhaseRowFree", content);
            row.Initialize(this, phase);
            _rows.Add(row);
        }

        // Without a pass side _bank stays null, which is why the replay asks for it with a
        // question mark.
        if (!Season.HasPassSide)
            return;
        _bank = Views.Create<SeasonPassBank>("SeasonPassBank", content);
        _bank.Initialize(this);
    }
}
