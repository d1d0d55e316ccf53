using Prefix = RibbonRoom.ReportEvent.TriggerPrefix;

namespace RibbonRoom;

/// <summary>What the popup beside the track can be about.</summary>
public enum SeasonPassGenericContent
{
    CLAIM_REWARDS,
    FINISH,
    BONUS_BANK_FINISH,
    GOLD_PASS_PURCHASE,
    START,
    LAST_CHANCE,
}

/// <summary>Where the offer of a pass was opened from.</summary>
public readonly record struct SeasonPassOrigin(bool IsMeta, bool IsPopup, bool IsEnergyShop, string GoldPassTrigger, bool IsShopPopup);

/// <summary>The season's welcome, its offer, and the steps of its end. Whatever closes it runs its main action.</summary>
public sealed partial class SeasonPassGenericPopup : BasePopup, ISeasonPopup
{
    public Node Parent = null!;

    private SeasonPassGenericContent _type;
    private SeasonPassOrigin _origin;
    private string _name = "";

    public Season Season { get; private set; } = null!;

    public override Action CloseAction => CloseClicked;

    public override bool GrantsUnlimitedEnergy => true;

    internal SeasonPassItemEntity Record => Season.Record;

    private string Screen => (PopupManager.IsGameplayActive ? Prefix.Board : Prefix.Meta).Value;

    public override string GetName() => _name;

    public override bool ManualCustomPopupShownEvent() => true;

    /// <param name="origin">For an offer from elsewhere than the season's own popups, to which the player returns if she does not buy.</param>
    public static void Open(Season season, SeasonPassGenericContent content, SeasonPassOrigin origin = default, bool byItself = false) =>
        PopupManager.Open<SeasonPassGenericPopup>(popup => popup.Initialize(season, content, origin), ViewFor(content), byItself);

    /// <summary>Lists and offers need more room than a picture and a few words.</summary>
    private static string ViewFor(SeasonPassGenericContent content) =>
        content
            is SeasonPassGenericContent.CLAIM_REWARDS
                or SeasonPassGenericContent.GOLD_PASS_PURCHASE
                or SeasonPassGenericContent.LAST_CHANCE
            ? "SeasonPassTallPopup"
            : nameof(SeasonPassGenericPopup);

    public void Initialize(Season season, SeasonPassGenericContent type, SeasonPassOrigin origin)
    {
        (Season, _type, _origin) = (season, type, origin);
        var (view, title, name) = Describe();
        (TitleText!.Text, _name) = (title, $"seasonpass_{name}_{Screen}");
        if (type == SeasonPassGenericContent.GOLD_PASS_PURCHASE)
            PrepareOffer();
        Views.Create<SeasonPassContent>(view, Parent).Initialize(this);
        SendShowEvent();
    }

    private (string View, string Title, string Name) Describe() =>
        _type switch
        {
            SeasonPassGenericContent.CLAIM_REWARDS => ("SeasonPassClaimRewardsContent", Texts.Get("key_finished_lowcase"), "claimrewards"),
            SeasonPassGenericContent.FINISH => ("SeasonPassFinishContent", Texts.Get("key_finished_lowcase"), "finish"),
            SeasonPassGenericContent.BONUS_BANK_FINISH => (
                "SeasonPassBonusBankFinishContent",
                Texts.Get("key_season_finished"),
                "bonusbankfinish"
            ),
            SeasonPassGenericContent.START => ("SeasonPassStartContent", Season.Text("season_pass_season_title"), "start"),
            SeasonPassGenericContent.LAST_CHANCE => ("SeasonPassLastChanceContent", Season.Text("season_pass_last_chance"), "lastchance"),
            _ => (
                Season.SellsSuperPass ? "SeasonPassSuperPassPurchaseContent" : "SeasonPassGoldPassPurchaseContent",
                Localizer.Text("key_exclaimed", Season.Text("season_pass_goldpass_title")),
                Season.SellsSuperPass && Record.IsPaid ? "superpass" : "goldpass"
            ),
        };
}
