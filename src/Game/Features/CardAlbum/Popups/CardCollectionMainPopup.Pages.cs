/*
 * Builds one page per category, turns between them and enlarges a tapped card. OpenPage and
 * WatchPages both end in TurnedTo, which decides which pages hold cards and brings the number and
 * arrows up to date. Pages count from 1 here, while the pager counts from 0. InitializePages has
 * to come before the rest, because it fills _pages and wires the clicks that close an enlarged
 * card.
 */
namespace RibbonRoom;

// The pages of cards. Only the one in view and its neighbours hold their cards.
public sealed partial class CardCollectionMainPopup
{
    private const float HighlightScale = 2.3f,
        ShrinkSeconds = 0.2f;

    public ScrollSnapBehaviour Pager = null!;
    public Label ActivePageText = null!;
    public Button PageLeftArrowButton = null!;
    public Button PageRightArrowButton = null!;

    /// <summary>Dims the page behind an enlarged card.</summary>
    public Button Highlight = null!;
    public CardCollectionCardIcon HighlightedCard = null!;

    private readonly List<CardCollectionCategoryPage> _pages = [];
    /// <summary>
    /// The icon on the page whose card is enlarged, or null when none is. HighlightedCard is a
    /// separate icon that shows the same card.
    /// </summary>
    private CardCollectionCardIcon? _enlarged;
    private int _shownPage;

    public void OpenPage(int page)
    {
        AlbumPage.SetActive(false);
        CategoriesPage.SetActive(true);
        // Page 3 is index 2 for the pager. The starting page serves a pager that has yet to
        // initialize, and SetPage one that already has.
        Pager.startingPage = page - 1;
        if (Pager.DidInit)
            Pager.SetPage(page - 1);
        // Comes before PlayCards, so that the page has been told to show its cards before they are
        // played in.
        TurnedTo(page);
        _pages[page - 1].PlayCards();
        foreach (var arrow in (Node[])[PageLeftArrowButton.Node, PageRightArrowButton.Node])
            AnimationLoop.Named("PopIn").StartAnim(arrow);
        SoundRaiser.Raise(SoundController.Sounds.CardCollectionPageTurn);
    }

    public void OnPageBackClicked() => ShowContents();

    /// <summary>The card goes back to its place, and is new no longer.</summary>
    public void CloseHighlight()
    {
        if (_enlarged is not { } icon)
            return;
        // Cleared first, so another tap during the shrinking returns at once.
        _enlarged = null;
        SoundRaiser.RaiseButtonPress();
        // The icon may have gone from its page meanwhile. Then there is no place to shrink back
        // to, and the overlay just disappears.
        if (icon.IsDestroyed)
        {
            Highlight.Node.SetActive(false);
            return;
        }
        icon.NewBadge.SetActive(false);
        var card = HighlightedCard.Node;
        card.KillTweens();
        _ = Highlight.Node.Get<Picture>()!.Fade(0, ShrinkSeconds);
        // Dividing takes out the overlay's own scale, so the card ends as large as the icon: 0.6
        // for the icon over 0.5 for the overlay gives 1.2.
        _ = card.ScaleTo(icon.Node.WorldScale / Highlight.Node.WorldScale, ShrinkSeconds).With(Ease.InOutSine);
        // If another card was enlarged in the meantime, _enlarged is set again and the overlay
        // stays.
        card.Move(icon.Node.WorldPosition, ShrinkSeconds)
            .With(Ease.InOutSine)
            .OnComplete(() => Highlight.Node.SetActive(_enlarged != null));
    }

    private void InitializePages()
    {
        foreach (var category in Handler.Album.Categories)
        {
            var page = Views.Create<CardCollectionCategoryPage>(nameof(CardCollectionCategoryPage), Pager.ScrollView.Content);
            page.Initialize(Handler, category, ShowCard);
            _pages.Add(page);
        }
        // Cards fill the page, so it has to turn under a finger that lies on one.
        Pager.ScrollView.DragsFromButtons = true;
        Highlight.Clicked += CloseHighlight;
        HighlightedCard.CardButton.Clicked += CloseHighlight;
        Highlight.Node.SetActive(false);
    }

    private void WatchPages()
    {
        // Nothing happens over the contents, before the pager is ready, or while the nearest page
        // is the one already shown.
        if (!CategoriesPage.Active || !Pager.DidInit || Pager.GetNearestPage() + 1 is var page && page == _shownPage)
            return;
        SoundRaiser.Raise(SoundController.Sounds.CardCollectionPageTurn);
        TurnedTo(page);
    }

    private void TurnedTo(int page)
    {
        // With page 3 in view, pages 2, 3 and 4 show their cards and the others do not. The two
        // neighbours are flagged as left.
        foreach (var (i, each) in _pages.Index())
            each.ShowCards(Math.Abs(i + 1 - page) <= 1, isLeft: i + 1 != page);
        _shownPage = page;
        ActivePageText.Text = $"~ {page} ~";
        PageLeftArrowButton.Node.SetActive(page > 1);
        PageRightArrowButton.Node.SetActive(page < _pages.Count);
        Handler.UpdateNewOpenedCards(page);
    }

    private void ShowCard(CardCollectionCardIcon icon)
    {
        _enlarged = icon;
        HighlightedCard.Show(Handler, icon.Card, isSecret: !icon.Card.IsTaken);
        Highlight.Node.SetActive(true);
        Highlight.Node.Get<Picture>()!.Fade(0.8f, 0.2f);
        var card = HighlightedCard.Node;
        // A shrink from the last close may still be running and would pull against the tweens
        // below.
        card.KillTweens();
        (card.WorldPosition, card.Scale) = (icon.Node.WorldPosition, icon.Node.Scale);
        // The card starts from the icon's place and size and grows towards the middle, so it seems
        // to lift off the page.
        card.MoveAnchored(Vector2.Zero, 0.28f).With(Ease.OutCubic);
        card.ScaleTo(new Vector2(HighlightScale), 0.32f).With(Ease.OutBack);
    }
}
