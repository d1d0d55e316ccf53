namespace RibbonRoom;

// The pages of cards. Only the visible page and its neighbours contain card views.
public sealed partial class CardAlbumMainPopup
{
    private const float HighlightedCardScale = 2.3f,
        HighlightedCardShrinkSeconds = 0.2f;

    public ScrollSnapBehaviour Pager = null!;
    public Label PageNumberText = null!;
    public Button PageLeftArrowButton = null!;
    public Button PageRightArrowButton = null!;

    /// <summary>Darkens the page behind an enlarged card.</summary>
    public Button HighlightOverlay = null!;
    public AlbumCardView HighlightedCardView = null!;

    private readonly List<CardAlbumPageView> _pages = [];
    private AlbumCardView? _highlightedPageCard;
    private int _currentPage;

    public void OpenPage(int page)
    {
        int pageIndex = page - 1;
        TableOfContents.SetActive(false);
        CardPages.SetActive(true);
        Pager.startingPage = pageIndex;
        if (Pager.IsInitialized)
            Pager.JumpToPage(pageIndex);
        ShowPage(page);
        _pages[pageIndex].PlayCardsEntrance();
        foreach (var arrow in (Node[])[PageLeftArrowButton.Node, PageRightArrowButton.Node])
            AnimationLoop.GetByName("PopIn").StartAnimation(arrow);
        SoundEffects.Play(SoundController.Sounds.CardCollectionPageTurn);
    }

    public void OnPageBackClicked() => ShowTableOfContents();

    /// <summary>Moves the enlarged card back to its place, and removes its "new" badge.</summary>
    public void CloseHighlight()
    {
        var pageCard = _highlightedPageCard;
        if (pageCard == null)
            return;
        _highlightedPageCard = null;
        SoundEffects.PlayButtonPress();
        if (pageCard.IsDestroyed)
        {
            HighlightOverlay.Node.SetActive(false);
            return;
        }

        pageCard.NewBadge.SetActive(false);
        var enlargedCard = HighlightedCardView.Node;
        enlargedCard.KillTweens();
        _ = HighlightOverlay.Node.GetComponent<Picture>()!.Fade(0, HighlightedCardShrinkSeconds);
        _ = enlargedCard
            .ScaleTo(pageCard.Node.WorldScale / HighlightOverlay.Node.WorldScale, HighlightedCardShrinkSeconds)
            .SetEase(Ease.InOutSine);
        enlargedCard.Move(pageCard.Node.WorldPosition, HighlightedCardShrinkSeconds).SetEase(Ease.InOutSine).OnComplete(UpdateOverlay);

        void UpdateOverlay()
        {
            var isNextCardEnlarged = _highlightedPageCard != null;
            HighlightOverlay.Node.SetActive(isNextCardEnlarged);
        }
    }

    private void InitializePages()
    {
        foreach (var category in Handler.AlbumConfig.Categories)
        {
            var page = ViewFactory.Create<CardAlbumPageView>(nameof(CardAlbumPageView), Pager.ScrollView.Content);
            page.Initialize(Handler, category, HighlightCard);
            _pages.Add(page);
        }
        // Cards fill the whole page, so the player must be able to swipe on them.
        Pager.ScrollView.CanDragFromButtons = true;
        HighlightOverlay.Clicked += CloseHighlight;
        HighlightedCardView.CardButton.Clicked += CloseHighlight;
        HighlightOverlay.Node.SetActive(false);
    }

    private void DetectPageChange()
    {
        if (!CardPages.Active || !Pager.IsInitialized)
            return;
        int page = Pager.GetNearestPage() + 1;
        if (page == _currentPage)
            return;
        SoundEffects.Play(SoundController.Sounds.CardCollectionPageTurn);
        ShowPage(page);
    }

    private void ShowPage(int page)
    {
        foreach (var (index, pageView) in _pages.Index())
        {
            int distance = Math.Abs(index + 1 - page);
            bool isCurrentPage = distance == 0;
            pageView.UpdateCards(isNearCurrentPage: distance <= 1, updatesNewBadges: !isCurrentPage);
        }
        _currentPage = page;
        PageNumberText.Text = $"~ {page} ~";
        PageLeftArrowButton.Node.SetActive(page > 1);
        PageRightArrowButton.Node.SetActive(page < _pages.Count);
        Handler.MarkCardsSeen(page);
    }

    private void HighlightCard(AlbumCardView cardView)
    {
        _highlightedPageCard = cardView;
        HighlightedCardView.Show(Handler, cardView.Card, isMissing: !cardView.Card.IsOwned);
        HighlightOverlay.Node.SetActive(true);
        HighlightOverlay.Node.GetComponent<Picture>()!.Fade(0.8f, 0.2f);
        var card = HighlightedCardView.Node;
        card.KillTweens();
        card.WorldPosition = cardView.Node.WorldPosition;
        card.Scale = cardView.Node.Scale;
        card.MoveAnchored(Vector2.Zero, 0.28f).SetEase(Ease.OutCubic);
        card.ScaleTo(new Vector2(HighlightedCardScale), 0.32f).SetEase(Ease.OutBack);
    }
}
