namespace RibbonRoom;

/// <summary>What stands in the season's popup. Its button is the popup's main action.</summary>
public abstract class SeasonPassContent : BaseSubscriber
{
    public Picture? PopupBackground;
    public Picture? RewardsBorder;

    protected SeasonPassGenericPopup Popup { get; private set; } = null!;

    protected Season Season => Popup.Season;

    protected SeasonContent Look => Season.Look;

    public void Initialize(SeasonPassGenericPopup popup)
    {
        Popup = popup;
        PopupBackground?.Color = Look.PopupBackgroundColor;
        RewardsBorder?.Color = Look.RewardBackgroundColor;
        Season.Reword(Node);
        Show();
    }

    public void ContinueClicked() => Popup.CloseClicked();

    protected abstract void Show();
}

/// <summary>Welcomes the player to a new season.</summary>
public sealed class SeasonPassStartContent : SeasonPassContent
{
    public Picture FinishImage = null!;
    public Label FinishText = null!;

    protected override void Show() => (FinishImage.Sprite, FinishText.Text) = (Look.StartImage, Season.Text("season_pass_season_start"));
}

/// <summary>Bids a season farewell.</summary>
public sealed class SeasonPassFinishContent : SeasonPassContent
{
    public Picture FinishImage = null!;
    public Label FinishText = null!;

    protected override void Show() => (FinishImage.Sprite, FinishText.Text) = (Look.EndImage, Season.Text("season_pass_season_finish"));
}

/// <summary>Hands over what was left unclaimed.</summary>
public sealed class SeasonPassClaimRewardsContent : SeasonPassContent
{
    public Label FinishText = null!;
    public Node RewardParent = null!;

    protected override void Show()
    {
        FinishText.Text = Season.Text("season_pass_season_claim_rewards");
        SeasonPassRewardList.Fill(Popup, RewardParent, Season.Presents);
    }
}

/// <summary>The gems that the bank has gathered.</summary>
public sealed class SeasonPassBonusBankFinishContent : SeasonPassContent
{
    public Picture BonusBankIcon = null!;
    public Label BonusBankAmount = null!;

    /// <summary>They may have been paid with the presents just before.</summary>
    protected override void Show()
    {
        BonusBankIcon.Sprite = Look.BonusBankIcon;
        BonusBankAmount.Text = $"{(Season.BankGems is > 0 and var due ? due : Season.Record.PaidBankGems)}";
    }
}

/// <summary>What a pass would have brought, once more for sale.</summary>
public sealed class SeasonPassLastChanceContent : SeasonPassContent
{
    public Node RewardParent = null!;
    public PurchaseButton PurchaseButton = null!;

    protected override void Show()
    {
        var package = Season.GetPackage(ShopSeasonPassPackage.SeasonPassPackageType.LastChance)!;
        List<IReward> rewards = [Prize.Currency((int)CollectableType.Energy, package.Energy), .. Season.PassPresents];
        if (Season.Rules.FindBonusBankGemAmount(Season.Record.Point) is > 0 and var gems)
            rewards.Add(Prize.Currency((int)CollectableType.Gem, gems));
        SeasonPassRewardList.Fill(Popup, RewardParent, rewards);
        PurchaseButton.SetButtonAction(_ => Popup.ProcessGoldPassPurchase(package.Type, PurchaseButton.Node), package);
    }
}

/// <summary>A list of rewards in which the same things stand together. All are in view: many are smaller.</summary>
internal static class SeasonPassRewardList
{
    public static void Fill(SeasonPassGenericPopup popup, Node parent, IEnumerable<IReward> rewards)
    {
        foreach (var prize in rewards.Read().Unpack().AddUp())
            Views.Create<BaseRewardImage>("SeasonPassClaimItem", parent).Show(prize);
        popup.FitTo(parent);
        if (parent.Size.Y <= parent.Parent!.Size.Y)
            return;
        var grid = parent.Get<Layout>()!;
        (grid.FitHeight, grid.Shrinks, grid.Columns) = (false, true, 0);
        parent.Size = parent.Parent.Size;
        grid.Apply();
    }
}
