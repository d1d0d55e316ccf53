/*
 * Builds one page view for each album category and moves between the pages by tile, swipe or arrow
 * visibility. InitializePages must run before OpenPage, which indexes the list it fills. OpenPage
 * and the per-frame ShowNewPageAfterScrolling both end in UpdateCurrentPage, which creates or
 * removes cards and records the page. Page numbers start at 1, while list and pager indexes start
 * at 0. A tapped card is copied into a shared enlarged view by EnlargeCard and put back by
 * CloseEnlargedCard, with _enlargedPageCard telling whether one is open.
 */
namespace RibbonRoom;

// The pages of cards. Only the visible page and its neighbors contain views.
public sealed partial class CardAlbumMainPopup
{
    private const float EnlargedCardScale = 2.3f,
        EnlargedCardShrinkSeconds = 0.2f;

    public PagedScroller Pager = null!;
    public Label PageNumberText = null!;
    public Button PageLeftArrowButton = null!;
    public Button PageRightArrowButton = null!;

    /// <summary>Darkens the page behind an enlarged card.</summary>
    public Button EnlargedCardOverlay = null!;
    public AlbumCardView EnlargedCardView = null!;

    /// <summary>
    /// Follows the order of the config's categories, so page n is at index n - 1.
    /// </summary>
    private readonly List<CardAlbumPageView> _pages = [];
    /// <summary>
    /// Set from EnlargeCard until CloseEnlargedCard. It is already null while the card shrinks
    /// back.
    /// </summary>
    private AlbumCardView? _enlargedPageCard;
    /// <summary>
    /// Counts from 1, and is 0 while the table of contents is shown.
    /// </summary>
    private int _currentPageNumber;

    /// <summary>
    /// Expects a number from 1 to the page count, because it indexes the list directly. Recording
    /// the page here also keeps the next frame's scroll check from playing the page sound again for
    /// the same page.
    /// </summary>
    public void OpenPage(int pageNumber)
    {
        int pageIndex = pageNumber - 1;
        TableOfContents.SetActive(false);
        CardPages.SetActive(true);
        ScrollPagerToPage(pageIndex);
        UpdateCurrentPage(pageNumber);
        // Must follow UpdateCurrentPage, which gives this page its cards.
        _pages[pageIndex].PlayCardsEntrance();
        foreach (var arrow in (Node[])[PageLeftArrowButton.Node, PageRightArrowButton.Node])
            AnimationPreset.GetByName("PopIn").StartAnimation(arrow);
        SoundEffects.Play(SoundController.Sounds.CardCollectionPageTurn);
    }

    private void ScrollPagerToPage(int pageIndex)
    {
        // The starting page covers a pager that is not initialized yet; one that is already
        // running has to be moved by a jump.
        Pager.startingPage = pageIndex;
        if (Pager.IsInitialized)
            Pager.JumpToPage(pageIndex);
    }

    public void OnBackToContentsClicked() => ShowTableOfContents();

    /// <summary>Moves the enlarged card back, and removes its "new" badge.</summary>
    public void CloseEnlargedCard()
    {
        var pageCard = _enlargedPageCard;
        if (pageCard == null)
            return;
        // Clearing the field first makes a second click during the shrinking return early.
        _enlargedPageCard = null;
        SoundEffects.PlaySoundOfButtonPress();
        // A destroyed card has no place to shrink to, so the overlay goes at once.
        if (pageCard.IsDestroyed)
        {
            EnlargedCardOverlay.Node.SetActive(false);
            return;
        }

        pageCard.NewBadge.SetActive(false);
        ShrinkEnlargedCardOntoPage(pageCard);
    }

    private void ShrinkEnlargedCardOntoPage(AlbumCardView pageCard)
    {
        var enlargedCard = EnlargedCardView.Node;
        // Stops the growing tweens of EnlargeCard, which would otherwise compete with the
        // shrinking ones.
        enlargedCard.KillTweens();
        _ = EnlargedCardOverlay.Node.GetComponent<Picture>()!.Fade(0, EnlargedCardShrinkSeconds);
        // Dividing turns the world scale into one relative to the overlay: 1.2 on an overlay of
        // 1.5 gives 0.8.
        _ = enlargedCard
            .ScaleTo(pageCard.Node.WorldScale / EnlargedCardOverlay.Node.WorldScale, EnlargedCardShrinkSeconds)
            .SetEase(Ease.InOutSine);
        enlargedCard
            .Move(pageCard.Node.WorldPosition, EnlargedCardShrinkSeconds)
            .SetEase(Ease.InOutSine)
            .OnComplete(HideOverlayUnlessNextCardIsEnlarged);

        // Reads the field when the move ends, so a card tapped during the shrinking keeps the
        // overlay open.
        void HideOverlayUnlessNextCardIsEnlarged()
        {
            var isNextCardEnlarged = _enlargedPageCard != null;
            EnlargedCardOverlay.Node.SetActive(isNextCardEnlarged);
        }
    }

    private void InitializePages()
    {
        // The tiles open pages by category ID, so the IDs must run 1, 2, 3 and so on in this
        // order.
        foreach (var category in Album.AlbumConfig.Categories)
        {
            var page = ViewFactory.Create<CardAlbumPageView>(nameof(CardAlbumPageView), Pager.ScrollView.Content);
            page.Initialize(Album, category, EnlargeCard);
            _pages.Add(page);
        }
        // Cards fill the whole page, so the player must be able to swipe on them.
        Pager.ScrollView.CanScrollByDraggingButtons = true;
        EnlargedCardOverlay.Clicked += CloseEnlargedCard;
        EnlargedCardView.CardButton.Clicked += CloseEnlargedCard;
        EnlargedCardOverlay.Node.SetActive(false);
    }

    private void ShowNewPageAfterScrolling()
    {
        if (!CardPages.Active || !Pager.IsInitialized)
            return;
        // The pager counts from 0: index 3 is page 4.
        int page = Pager.GetPageNearestToScrollPosition() + 1;
        if (page == _currentPageNumber)
            return;
        SoundEffects.Play(SoundController.Sounds.CardCollectionPageTurn);
        UpdateCurrentPage(page);
    }

    private void UpdateCurrentPage(int pageNumber)
    {
        foreach (var (index, pageView) in _pages.Index())
        {
            // With page 3 of 5 current, pages 2 to 4 show cards, and pages 1 and 5 lose theirs.
            int distance = Math.Abs(index + 1 - pageNumber);
            bool isCurrentPage = distance == 0;
            bool isCurrentOrNeighbor = distance <= 1;
            if (isCurrentOrNeighbor)
                pageView.ShowCards(keepsBadgesOfSeenCards: isCurrentPage);
            else
                pageView.RemoveCards();
        }
        _currentPageNumber = pageNumber;
        PageNumberText.Text = $"~ {pageNumber} ~";
        PageLeftArrowButton.Node.SetActive(pageNumber > 1);
        PageRightArrowButton.Node.SetActive(pageNumber < _pages.Count);
        // Comes after the loop, so ShowCards has run before the cards count as seen.
        Album.MarkCardsSeen(pageNumber);
    }

    private void EnlargeCard(AlbumCardView cardView)
    {
        _enlargedPageCard = cardView;
        EnlargedCardView.ShowCard(Album, cardView.Card, isMissing: !cardView.Card.IsOwned);
        EnlargedCardOverlay.Node.SetActive(true);
        EnlargedCardOverlay.Node.GetComponent<Picture>()!.Fade(0.8f, 0.2f);
        var card = EnlargedCardView.Node;
        card.KillTweens();
        // Starts at the tapped card's position and scale, so the card seems to rise from the page.
        card.WorldPosition = cardView.Node.WorldPosition;
        card.Scale = cardView.Node.Scale;
        card.MoveToAnchoredPosition(Vector2.Zero, 0.28f).SetEase(Ease.OutCubic);
        card.ScaleTo(new Vector2(EnlargedCardScale), 0.32f).SetEase(Ease.OutBack);
    }
}
