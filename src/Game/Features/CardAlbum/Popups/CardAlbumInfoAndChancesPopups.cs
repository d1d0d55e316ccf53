/*
 * Holds two popups that only inform: one explains the album page by page, the other lists the
 * normal card packs with their chances by star count. The info popup asks its scroller every frame
 * which page is nearest, moves the dots and records the pages seen for analytics. The chances
 * popup is opened through its static Open, which calls Initialize before ScrollToPack, because the
 * scrolling needs the rows that Initialize creates.
 */
namespace RibbonRoom;

/// <summary>Explains the album on three pages.</summary>
public sealed class CardAlbumInfoPopup : CardAlbumPopupBase
{
    public PagedScroller Pager = null!;
    public List<Label> TitleTexts = [];
    public List<Label> TutorialTexts = [];
    public List<Picture> PageDots = [];
    public List<Node> NodesToReveal = [];
    public Sprite ActiveDotSprite = null!,
        InactiveDotSprite = null!;

    /// <summary>
    /// Page numbers from 1, each held once, in the order in which they were first seen.
    /// </summary>
    private readonly List<int> _viewedPageNumbers = [];

    protected override string NameSuffixForAnalytics => "infometa";

    public override void Initialize(CardAlbum album)
    {
        base.Initialize(album);
        PopupDetailForAnalytics = "";
        if (album.IsTutorialRunning)
            Tutorials.NotifyOfStepActionDone(TutorialStepId.AlbumInfoButton);
        foreach (var (i, title) in TitleTexts.Index())
            title.Text = album.GetAlbumText($"key_info_popup_page_{i + 1}_title");
        foreach (var (i, text) in TutorialTexts.Index())
            text.Text = album.GetAlbumText($"key_info_popup_page_{i + 1}_text0");
        ShowPartsOneByOne(NodesToReveal).FireAndForget();
    }

    public override bool IgnoresBackgroundClicks() => false;

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        int page = Pager.GetPageNearestToScrollPosition();
        foreach (var (i, dot) in PageDots.Index())
            dot.Sprite = i == page ? ActiveDotSprite : InactiveDotSprite;
        // A page is recorded on first sight only: looking at pages 1, 2, 1 and 3 in turn gives
        // "1_2_3".
        if (_viewedPageNumbers.Contains(page + 1))
            return;
        _viewedPageNumbers.Add(page + 1);
        PopupDetailForAnalytics = string.Join('_', _viewedPageNumbers);
    }
}

/// <summary>Shows the chances of all packs, scrolled to the chosen pack.</summary>
public sealed class CardPackChancesPopup : CardAlbumPopupBase
{
    public Node PackList = null!;

    protected override string NameSuffixForAnalytics => "probability";

    public override string GetNameForAnalytics() => "CardPackProbability";

    public override void Initialize(CardAlbum album)
    {
        base.Initialize(album);
        PopupDetailForAnalytics = "";
        TitleText?.Text = album.GetAlbumText("key_card_probability_popup_title");
        foreach (var pack in album.AlbumConfig.CardPackData.NormalCardPacks)
            ViewFactory.Create<CardPackChancesRow>(nameof(CardPackChancesRow), PackList).ShowPackChances(album, pack);
    }

    public static void Open(CardAlbum album, ItemInfo packItem) =>
        PopupManager.Open<CardPackChancesPopup>(popup =>
        {
            popup.Initialize(album);
            popup.ScrollToPack(packItem);
        });

    private void ScrollToPack(ItemInfo packItem)
    {
        // The rows have only just been created, so they are laid out here, before the jump relies
        // on where they lie.
        PackList.GetComponent<Layout>()!.PlaceChildren();
        foreach (var (index, pack) in Album.AlbumConfig.CardPackData.NormalCardPacks.Index())
            if (pack.Item == packItem)
                PackList.GetComponentInParents<ScrollView>()!.JumpToNode(PackList.Children[index]);
    }
}

/// <summary>A pack, and its chance of containing a card of each star count.</summary>
public sealed class CardPackChancesRow : Component
{
    public Picture ItemImage = null!;
    public Label TitleText = null!;
    public Label PackInfoText = null!;
    public List<Label> ChanceTexts = [];

    public void ShowPackChances(CardAlbum album, NormalCardPackConfig pack)
    {
        ItemImage.Sprite = pack.Item.GetSprite();
        TitleText.Text = Localizer.GetText($"key_item_{pack.ItemSetIDLevel}");
        PackInfoText.Text = album.GetAlbumText("key_card_pack_count", pack.PackRewards.Count);
        foreach (var (i, label) in ChanceTexts.Index())
        {
            var chance = pack.GetChanceOfCardWithStars(i + 1);
            // Labels stand for 1, 2, 3 and more stars by their place in the list. A chance of null
            // or zero hides the label's parent, as null is not greater than 0.
            label.Node.Parent!.SetActive(chance > 0);
            // Rounded to whole percent, with halves going to the even number: 0.256 gives 26, and
            // 0.125 gives 12.
            label.Text = NumberAndDateFormatter.FormatPercent((int)MathF.Round(100 * (chance ?? 0)));
        }
    }
}
