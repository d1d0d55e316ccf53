/*
 * Shows one album page: the header, progress and reward, and on demand a view for each of its
 * cards. Initialize must run first, because it stores the album, the page config and the click
 * callback that the other methods read. ShowCards fills the grid only while it has no children, so
 * RemoveCards makes a later call build the views anew. PlayCardsEntrance animates just the views
 * that exist when it is called.
 */
namespace RibbonRoom;

/// <summary>A page of nine cards, with the reward for completing it.</summary>
public sealed class CardAlbumPageView : Component
{
    private const float CardPopInSeconds = 0.28f,
        SecondsBetweenCardRows = 0.07f;

    public Picture Header = null!;
    public Label NameText = null!,
        CompletionStoryText = null!,
        CompletedStampText = null!;
    public Node RewardArea = null!;
    public Node RewardRow = null!;
    public Node CompletedStamp = null!;
    public ProgressBar CardProgressBar = null!;
    public Node CardGrid = null!;

    private CardAlbum _album = null!;
    private CardCategoryConfig _pageConfig = null!;
    private Action<AlbumCardView> _onCardClicked = null!;

    public void Initialize(CardAlbum album, CardCategoryConfig pageConfig, Action<AlbumCardView> onCardClicked)
    {
        _album = album;
        _pageConfig = pageConfig;
        _onCardClicked = onCardClicked;
        Header.Color = Color.Parse(album.Content.GetPageTheme(pageConfig.ID).Color);
        NameText.Text = album.GetAlbumText($"key_category_{pageConfig.ID}");
        ShowProgress();
        CardAlbumPopupBase.ShowRewards(RewardRow, pageConfig.Reward);
    }

    private void ShowProgress()
    {
        int ownedCardCount = _album.AlbumEntity.GetOwnedCardCount(_pageConfig.ID);
        // Decides between two states of the page: reward and progress bar, or stamp and story. The
        // story is emptied on an incomplete page, so that no text from an earlier Initialize
        // remains.
        bool isCompleted = ownedCardCount >= _pageConfig.Cards.Length;
        RewardArea.SetActive(!isCompleted);
        CompletedStamp.SetActive(isCompleted);
        CompletedStampText.Text = _album.GetAlbumText("key_main_popup_category_header_complete");
        CompletionStoryText.Text = isCompleted ? _album.GetAlbumText($"key_category_{_pageConfig.ID}_solved") : "";
        CardProgressBar.Node.SetActive(!isCompleted);
        CardProgressBar.Initialize(_pageConfig.Cards.Length, ownedCardCount);
        CardProgressBar.UpdateProgressText();
    }

    /// <param name="keepsBadgesOfSeenCards">True for the current page, where the "new" badges stay while the player looks at it.</param>
    public void ShowCards(bool keepsBadgesOfSeenCards)
    {
        // A filled grid is not rebuilt; at most its badges are refreshed. A card whose ownership
        // has changed is therefore drawn anew only after RemoveCards and another ShowCards.
        if (CardGrid.ChildCount == 0)
            _album.GetCards(_pageConfig).ForEach(AddCard);
        else if (!keepsBadgesOfSeenCards)
            RemoveBadgesOfSeenCards();
    }

    public void RemoveCards() => CardGrid.DestroyChildren();

    private void RemoveBadgesOfSeenCards()
    {
        foreach (var cardView in CardGrid.GetComponentsInChildren<AlbumCardView>())
            cardView.NewBadge.SetActive(_album.AlbumEntity.IsCardNew(_pageConfig.ID, cardView.Card.ID));
    }

    /// <summary>Shows the cards row by row when the album is opened on this page.</summary>
    public void PlayCardsEntrance()
    {
        foreach (var (i, icon) in CardGrid.Children.Index())
        {
            // Scale and alpha are set before the delays begin, so the later rows wait unseen
            // rather than at full size.
            icon.SetScale(0.7f);
            // The integer division gives the row: cards 0 to 2 start at once, 3 to 5 after 0.07 s
            // and 6 to 8 after 0.14 s, so nine cards are all in place after 0.42 s.
            icon.ScaleTo(1, CardPopInSeconds).SetEase(Ease.OutBack).SetDelay(SecondsBetweenCardRows * (i / 3));
            var body = icon.GetOrAddComponent<Group>();
            body.Alpha = 0;
            body.Fade(1, CardPopInSeconds).SetDelay(SecondsBetweenCardRows * (i / 3));
        }
    }

    private void AddCard(AlbumCard card)
    {
        var icon = ViewFactory.Create<AlbumCardView>(nameof(AlbumCardView), CardGrid);
        icon.ShowCard(_album, card, isMissing: !card.IsOwned);
        icon.NewBadge.SetActive(_album.AlbumEntity.IsCardNew(card.PageId, card.ID));
        icon.CardButton.Clicked += () => _onCardClicked(icon);
    }
}
