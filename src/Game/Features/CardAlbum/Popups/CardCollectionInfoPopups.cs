/*
 * Fills the album's help popups with localized text. The info popup follows its pager on each tick
 * to light the right dot and to note in Detail which pages were seen. The probability popup makes
 * one CardProbabilityInfo row per normal pack; its Open calls Initialize before GoTo, because GoTo
 * looks up the rows that Initialize creates.
 */
namespace RibbonRoom;

/// <summary>Explains the album on three pages.</summary>
public sealed class CardCollectionInfoPopup : CardCollectionPopup
{
    public ScrollSnapBehaviour Pager = null!;
    public List<Label> TitleTexts = [];
    public List<Label> TutorialTexts = [];
    public List<Picture> PageDots = [];
    public List<Node> AnimateObjects = [];
    public Sprite DotOn = null!,
        DotOff = null!;

    /// <summary>
    /// Page numbers from 1, each once, in the order of first sight. Pages 1, 3 and then 2 make the
    /// Detail "1_3_2".
    /// </summary>
    private readonly List<int> _openedPages = [];

    protected override string Kind => "infometa";

    public override void Initialize(CardCollectionHandler handler)
    {
        base.Initialize(handler);
        Detail = "";
        if (handler.IsTutorialRunning)
            Lessons.Finish(TutorialIndex.AlbumInfoButton);
        // The text keys count from 1, so the label at index 0 takes the text of page 1.
        foreach (var (i, title) in TitleTexts.Index())
            title.Text = handler.Text($"key_info_popup_page_{i + 1}_title");
        foreach (var (i, text) in TutorialTexts.Index())
            text.Text = handler.Text($"key_info_popup_page_{i + 1}_text0");
        BringIn(AnimateObjects).Forget();
    }

    public override bool DisableDismissWithBackgroundClick() => false;

    protected override void UpdateTick()
    {
        base.UpdateTick();
        int page = Pager.GetNearestPage();
        foreach (var (i, dot) in PageDots.Index())
            dot.Sprite = i == page ? DotOn : DotOff;
        // This runs on every tick, so a page already noted must not be added again.
        if (_openedPages.Contains(page + 1))
            return;
        _openedPages.Add(page + 1);
        Detail = string.Join('_', _openedPages);
    }
}

/// <summary>Tells the chances of every pack, from the one on that was asked about.</summary>
public sealed class CardCollectionCardProbabilityPopup : CardCollectionPopup
{
    public Node Packs = null!;

    protected override string Kind => "probability";

    public override string GetName() => "CardPackProbability";

    public override void Initialize(CardCollectionHandler handler)
    {
        base.Initialize(handler);
        Detail = "";
        TitleText?.Text = handler.Text("key_card_probability_popup_title");
        foreach (var pack in handler.Album.CardPackData.NormalCardPacks)
            Views.Create<CardProbabilityInfo>(nameof(CardProbabilityInfo), Packs).Show(handler, pack);
    }

    public static void Open(CardCollectionHandler album, ItemInfo asked) =>
        PopupManager.Open<CardCollectionCardProbabilityPopup>(popup =>
        {
            popup.Initialize(album);
            popup.GoTo(asked);
        });

    private void GoTo(ItemInfo asked)
    {
        // The rows were only just created, so they are laid out before the scroll view is asked to
        // focus on one.
        Packs.Get<Layout>()!.Apply();
        // Rows were added in the order of this same list, so a pack's index is also its child's
        // index; that holds as long as Packs has no other children before them. If no pack
        // matches, the list stays where it is.
        foreach (var (index, pack) in Handler.Album.CardPackData.NormalCardPacks.Index())
            if (pack.Item == asked)
                Packs.GetInParents<ScrollView>()!.FocusOnItem(Packs.Children[index]);
    }
}

/// <summary>One pack, and how likely it holds a card of each star count.</summary>
public sealed class CardProbabilityInfo : Component
{
    public Picture ItemImage = null!;
    public Label TitleText = null!;
    public Label PackInfoText = null!;
    public List<Label> Chances = [];

    public void Show(CardCollectionHandler album, NormalCardPack pack)
    {
        ItemImage.Sprite = pack.Item.GetItemInfoSprite();
        TitleText.Text = Localizer.Text($"key_item_{pack.ItemSetIDLevel}");
        PackInfoText.Text = album.Text("key_card_pack_count", pack.PackRewards.Count);
        foreach (var (i, label) in Chances.Index())
        {
            var chance = pack.GetStarChance(i + 1);
            // A missing chance compares as false, so both null and 0 hide the label together with
            // its parent.
            label.Node.Parent!.SetActive(chance > 0);
            // Rounded to whole percents, with halves going to the even number: 0.124 and 0.125
            // both give 12. A chance of 0.004 gives 0, yet its entry stays visible.
            label.Text = Written.Share((int)MathF.Round(100 * (chance ?? 0)));
        }
    }
}
