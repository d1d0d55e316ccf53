/*
 * Shows one category as a page of the book. Initialize comes first: it stores the album, category
 * and callback for the later calls and fills the header, progress and reward. ShowCards then
 * creates, keeps or destroys the icons, with the grid's child count as the only record of whether
 * they exist. PlayCards animates the icons present at that moment, so it belongs after ShowCards.
 */
namespace RibbonRoom;

/// <summary>A page of nine cards, with what it pays when it is full.</summary>
public sealed class CardCollectionCategoryPage : Component
{
    private const float CardSeconds = 0.28f,
        RowGap = 0.07f;

    public Picture Header = null!;
    public Label NameText = null!,
        SolvedText = null!,
        FullText = null!;
    public Node RewardArea = null!;
    public Node Rewards = null!;
    public Node FullStamp = null!;
    public ProgressBar Progress = null!;
    public Node Cards = null!;

    private CardCollectionHandler _album = null!;
    private CardCategoryConfig _category = null!;
    private Action<CardCollectionCardIcon> _clicked = null!;

    public void Initialize(CardCollectionHandler album, CardCategoryConfig category, Action<CardCollectionCardIcon> clicked)
    {
        (_album, _category, _clicked) = (album, category, clicked);
        Header.Color = Color.Parse(album.Content.PageOf(category.ID).Color);
        NameText.Text = album.Text($"key_category_{category.ID}");
        int taken = album.AlbumEntity.GetTakenCardCount(category.ID);
        // Read once per Initialize, so a card taken later changes the bar, stamp and story only
        // when Initialize runs again.
        bool isFull = taken >= category.Cards.Length;
        RewardArea.SetActive(!isFull);
        FullStamp.SetActive(isFull);
        FullText.Text = album.Text("key_main_popup_category_header_complete");
        SolvedText.Text = isFull ? album.Text($"key_category_{category.ID}_solved") : "";
        Progress.Node.SetActive(!isFull);
        Progress.Initialize(category.Cards.Length, taken);
        Progress.SetText();
        CardCollectionPopup.ShowRewards(Rewards, category.Reward);
    }

    /// <param name="isLeft">Its new cards have been seen, and lose their badges.</param>
    public void ShowCards(bool isNear, bool isLeft)
    {
        // Distance goes first: a page that is not near loses its icons whatever isLeft says. A
        // near page fills an empty grid, and only icons from an earlier call have their badges
        // checked again, since AddCard has just set those of new ones.
        if (!isNear)
            Cards.DestroyChildren();
        else if (Cards.ChildCount == 0)
            foreach (var card in _album.GetCards(_category))
                AddCard(card);
        else if (isLeft)
            foreach (var icon in Cards.GetAllInChildren<CardCollectionCardIcon>())
                icon.NewBadge.SetActive(_album.AlbumEntity.IsCardNewlyTaken(_category.ID, icon.Card.ID));
    }

    /// <summary>Row by row, as the book is opened here.</summary>
    public void PlayCards()
    {
        foreach (var (i, icon) in Cards.Children.Index())
        {
            icon.SetScale(0.7f);
            // The row is i / 3 in whole numbers. Card 7 is in row 2, so it starts after 0.14 s and
            // is done at 0.42 s.
            icon.ScaleTo(1, CardSeconds).With(Ease.OutBack).Delay(RowGap * (i / 3));
            // Reuses the Group of an earlier run, so that playing again on the same icons adds no
            // second one.
            var body = icon.GetOrAdd<Group>();
            body.Alpha = 0;
            body.Fade(1, CardSeconds).Delay(RowGap * (i / 3));
        }
    }

    private void AddCard(CardCollectionCardViewInfo card)
    {
        var icon = Views.Create<CardCollectionCardIcon>(nameof(CardCollectionCardIcon), Cards);
        icon.Show(_album, card, isSecret: !card.IsTaken);
        // Must follow Show, which hides the badge.
        icon.NewBadge.SetActive(_album.AlbumEntity.IsCardNewlyTaken(card.CategoryID, card.ID));
        // The field is read at the click, not here, so icons that are kept use the callback of the
        // latest Initialize.
        icon.CardButton.Clicked += () => _clicked(icon);
    }
}
