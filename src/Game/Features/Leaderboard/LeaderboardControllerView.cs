/*
 * Lists the leaderboard in two tabs and pins the player's own row while it lies below the visible
 * part. OnStart subscribes to data updates, shows what is already there and starts two tasks:
 * KeepTrying, if the boards are missing, and AskForName. Tab clicks, updates and failed attempts
 * all end in Show, which picks the board by _isCountry and displays either its rows or a status
 * text. UpdateTick alone decides whether the pinned row is visible.
 */
namespace RibbonRoom;

/// <summary>The town's list in two tabs. While the player's own row lies further down, it is pinned to the foot.</summary>
public sealed partial class LeaderboardControllerView : BasePopup
{
    private const float RetrySeconds = 3;

    public SingleRecyclingController SingleRecyclingController = null!;
    public LeaderboardItemController LeaderBoardSelf = null!;
    public Node TabsObject = null!;
    public Node StatusObject = null!;
    public Label LeaderboardStatusText = null!;
    public List<Label> WorldText = [];
    public List<Label> CountryText = [];
    public List<Node> TabImages = [];

    private bool _isCountry,
        _hasFailed;

    private static LeaderboardController Leaderboard => MasterController.Instance.LeaderboardController;

    private static LeaderboardEntity Account => Leaderboard.LeaderboardEntity;

    private int Place => Account.GetCurrentTabRank(_isCountry);

    public override string GetName() => "leaderboard_popup";

    public void WorldClick() => SelectTab(false);

    public void CountryClick() => SelectTab(true);

    protected override void OnStart()
    {
        base.OnStart();
        WorldText.ForEach(caption => caption.Text = Localizer.Text(ApiConfig.HasServer ? "key_world" : "key_town"));
        CountryText.ForEach(caption => caption.Text = Localizer.Text(ApiConfig.HasServer ? "key_mycountry" : "key_mystreet"));
        // Subscribed before KeepTrying starts, so that no update from its first attempt is missed.
        Leaderboard.OnDataUpdated += Refresh;
        Show(scrollToTop: true);
        if (!Leaderboard.HasPresentBoards)
            KeepTrying().Forget();
        AskForName().Forget();
    }

    protected override void OnDestroy()
    {
        // The controller may already be gone when the game shuts down. Otherwise the handler must
        // be removed, or the controller would go on calling Refresh on a destroyed popup.
        if (MasterController.Instance is { } master)
            master.LeaderboardController.OnDataUpdated -= Refresh;
        base.OnDestroy();
    }

    /// <summary>
    /// Places count from 1 and rows from 0. Place 12 is row 11, so it is pinned while the last
    /// scroll index is 11 or less. A place of 0 means there is no rank to pin.
    /// </summary>
    protected override void UpdateTick() =>
        LeaderBoardSelf.Node.SetActive(TabsObject.Active && Place > 0 && Place - 1 >= SingleRecyclingController.GetLastScrollIndex());

    private void SelectTab(bool isCountry)
    {
        SoundRaiser.RaiseButtonPress();
        _isCountry = isCountry;
        Show(scrollToTop: true);
    }

    /// <summary>
    /// New data can arrive while the player is reading, so the list keeps its position.
    /// </summary>
    private void Refresh() => Show(scrollToTop: false);

    private void Show(bool scrollToTop)
    {
        var board = _isCountry ? Account.country_leaderboard_items : Account.leaderboard_items;
        TabsObject.SetActive(Account.HasBoards);
        StatusObject.SetActive(!Account.HasBoards);
        // The first matching case wins: a forgotten account outranks a missing connection, and
        // that outranks an earlier failure. Once an attempt has failed, the text no longer returns
        // to loading.
        LeaderboardStatusText.Text = Localizer.Text(
            MasterApiController.IsForgotten ? "key_town_movedout"
            : !MasterApiController.IsConnected ? "key_no_internet"
            : _hasFailed ? "key_checkyourinternet"
            : "key_loading"
        );
        foreach (var (index, image) in TabImages.Index())
            image.SetActive(index == (_isCountry ? 1 : 0));
        if (!Account.HasBoards)
            return;

        // Read before Initialize replaces the rows, so that the old position can be put back
        // afterwards.
        var position = SingleRecyclingController.GetNormalizedPosition();
        SingleRecyclingController.Initialize(LeaderboardItemModel.Rows(Account, board!));
        if (!scrollToTop)
            SingleRecyclingController.SetNormalizedPosition(position);
        LeaderBoardSelf.InitializeSelf(Place, Account.display_name, CurrentGame.PlayerLevel);
    }

    private async Task KeepTrying()
    {
        // Loops until an attempt succeeds. After a failure it waits three seconds and then for a
        // connection, so it makes no further attempts while offline.
        while (!await Leaderboard.Initialize())
        {
            _hasFailed = true;
            Refresh();
            await Async.Delay(RetrySeconds, Life);
            await Async.Until(() => MasterApiController.IsConnected, Life);
        }
    }

    /// <summary>Once, and over the list, so that she sees what the name is for.</summary>
    private async Task AskForName()
    {
        await Async.Until(() => !IsOpening && Leaderboard.HasAuthToken, Life);
        // Checked after the wait, because the token may arrive late and the name may have been
        // changed in the meantime.
        if (Leaderboard.MayAskForName && !Account.is_display_name_changed)
            PopupManager.Open<ChangeNamePopup>(popup => popup.Initialize(Leaderboard), byItself: true);
    }
}
