namespace RibbonRoom;

/// <summary>The base of the album's popups. They close when the album ends, unless they override <see cref="OnAlbumEnded"/>.</summary>
public abstract class CardAlbumPopupBase : BasePopup
{
    public FeatureCountdownView? Countdown;

    public CardAlbum Album { get; private set; } = null!;

    /// <summary>True if the album was over when this popup last checked.</summary>
    protected bool IsAlbumShownAsOver { get; private set; }

    protected abstract string NameSuffixForAnalytics { get; }

    public override string GetNameForAnalytics() => $"cardcollection_{NameSuffixForAnalytics}";

    public virtual void Initialize(CardAlbum album)
    {
        Album = album;
        PopupDetailForAnalytics = $"{album.ID}";
        IsAlbumShownAsOver = album.IsAlbumFinished;
        TitleText?.Text = album.GetAlbumText("key_main_popup_title");
    }

    /// <summary>Called when the album's time is up or its last page is complete.</summary>
    protected virtual void OnAlbumEnded() => Close();

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (Album == null)
            return;
        if (!Album.IsAlbumFinished)
            Countdown?.UpdateZeroPaddedCountdownText(Math.Max(0, Album.MsUntilEnd));
        else if (!IsAlbumShownAsOver)
        {
            IsAlbumShownAsOver = true;
            OnAlbumEnded();
        }
    }

    /// <summary>Closes the popup. The cards continue their flight to the album.</summary>
    protected void CloseAndFlyCardsToAlbum(IEnumerable<Node> cards)
    {
        var flying = cards.ToList();
        if (FlyingRewardsLayer.LayerNode is { } sky)
            flying.ForEach(card => card.SetParent(sky));
        Close(withoutSound: true);
        Album.FlyCardsToAlbum(flying).FireAndForget();
    }

    /// <summary>Shows the parts of a reward side by side.</summary>
    internal static void ShowRewards(Node rewardRow, CombinedReward? reward) =>
        reward.GetValidRewards().CreateRewardViews(rewardRow, opensTooltip: true);
}
