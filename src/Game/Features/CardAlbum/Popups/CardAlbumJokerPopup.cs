/*
 * Lists the album's cards by page and lets the player pick the one that the joker becomes.
 * Initialize sets the filter and then starts to fill the list with one row per frame. Rows report
 * clicks to OnCardClicked, which refuses golden cards for a common joker and hands other cards to
 * SelectCard. The selection is kept in _selectedCardView, from which the confirmation step takes
 * its card. UpdateEveryFrame closes the popup when the time of the joker or the album runs out,
 * unless a card has been confirmed.
 */
namespace RibbonRoom;

/// <summary>Lets the player choose the card that the joker becomes.</summary>
public sealed partial class CardAlbumJokerPopup : CardAlbumPopupBase
{
    private const float CountdownHeight = 56;

    public Picture HeaderRibbonImage = null!;
    public Label InfoText = null!;
    public ScrollView CardList = null!;
    public Button MissingCardsFilterButton = null!;
    public Node MissingCardsFilterCheckMark = null!;
    public Label MissingCardsFilterText = null!;
    public Button ChooseCardButton = null!;
    public Label ChooseCardButtonText = null!;

    /// <summary>
    /// Grows while FillCardList runs. Changes of the filter reach the rows made so far, and later
    /// ones read the check mark when they are added.
    /// </summary>
    private readonly List<CardAlbumJokerPageRow> _pageRows = [];
    /// <summary>
    /// Null while nothing is chosen, and then the choose button cannot be used.
    /// </summary>
    private AlbumCardView? _selectedCardView;

    /// <summary>
    /// After the confirmation the card is already claimed, so escape and clicks outside must not
    /// close the popup before it is collected.
    /// </summary>
    public override Action EscapeOrOutsideClickAction => _isCardConfirmed ? DoNothing : GoBackOneStep;

    protected override string NameSuffixForAnalytics => "joker_card_reward";

    private bool IsCommonJoker => Album.CardPackHandler.OpenedJoker.CardType == CardType.Common;

    public override void Initialize(CardAlbum album)
    {
        base.Initialize(album);
        ShowTexts(album);
        // An expiry time of 0 means that the joker has no time limit, so the countdown is hidden
        // and the list keeps its full height.
        if (album.CardPackHandler.JokerExpiryTimeMs > 0)
            ShrinkCardListForCountdown();
        else
            Countdown?.Node.SetActive(false);
        InitializeConfirmation();

        // The list shows all cards only if the joker cannot become any missing card.
        ShowOnlyMissingCardsIfAny(album);
        SelectCard(null);
        FillCardList().FireAndForget();
    }

    /// <summary>
    /// The check mark's Active flag is itself the state of the filter, which the rows are filtered
    /// by later. Only cards that this joker can become count: if a common joker finds nothing but
    /// golden cards missing, the filter starts switched off.
    /// </summary>
    private void ShowOnlyMissingCardsIfAny(CardAlbum album)
    {
        var selectableCards = album.AlbumConfig.Categories.SelectMany(album.GetCards).Where(CanJokerBecomeCard);
        bool isSelectableCardMissing = selectableCards.Any(card => card.IsNewCard);
        MissingCardsFilterCheckMark.SetActive(isSelectableCardMissing);
    }

    private void ShowTexts(CardAlbum album)
    {
        TitleText?.Text = album.GetAlbumText(IsCommonJoker ? "key_joker_popup_title_common" : "key_joker_popup_title_golden");
        if (!IsCommonJoker)
            HeaderRibbonImage.Sprite = Sprite.Get("ribbon-gold");
        InfoText.Text = album.GetAlbumText("key_joker_popup_top_info");
        MissingCardsFilterText.Text = album.GetAlbumText("key_joker_popup_bottom_info");
        ChooseCardButtonText.Text = album.GetAlbumText("key_joker_popup_button_take");
    }

    public void OnMissingCardsFilterClicked()
    {
        MissingCardsFilterCheckMark.SetActive(!MissingCardsFilterCheckMark.Active);
        _pageRows.ForEach(category => category.FilterCards(MissingCardsFilterCheckMark.Active));
        // The filter may just have hidden the selected card, so the selection is dropped rather
        // than left on a card out of sight.
        SelectCard(null);
    }

    /// <summary>
    /// Once the card is confirmed, the album's end is ignored here, so that the reveal can be
    /// finished and the card collected.
    /// </summary>
    protected override void OnAlbumEnded()
    {
        if (!_isCardConfirmed)
            base.OnAlbumEnded();
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (Album == null || _isCardConfirmed)
            return;
        long jokerEndTimeMs = Album.CardPackHandler.JokerExpiryTimeMs;
        bool hasTimeLimit = jokerEndTimeMs > 0;
        if (!hasTimeLimit)
            return;
        // Whichever ends first counts: with 90,000 ms left for the joker and 60,000 for the album,
        // the countdown starts from one minute.
        long remainingMs = Math.Min(jokerEndTimeMs - DateUtils.GetCurrentUnixMilliseconds(), Album.MsUntilEnd);
        Countdown?.UpdateZeroPaddedCountdownText(Math.Max(0, remainingMs));
        if (remainingMs < 1)
            OnCloseClicked();
    }

    private void ShrinkCardListForCountdown()
    {
        // The list loses 56 in height and its position moves down by 28. With a pivot in the
        // middle its lower edge therefore stays in place, and the room for the countdown comes
        // free at the top.
        CardList.Node.Size -= new Vector2(0, CountdownHeight);
        CardList.Node.AnchoredPosition -= new Vector2(0, CountdownHeight / 2);
    }

    // Adds one page per frame, so that the popup opens smoothly.
    private async Task FillCardList()
    {
        foreach (var category in Album.AlbumConfig.Categories)
        {
            var row = ViewFactory.Create<CardAlbumJokerPageRow>(nameof(CardAlbumJokerPageRow), CardList.Content);
            row.Initialize(Album, category, IsCommonJoker, OnCardClicked);
            row.FilterCards(MissingCardsFilterCheckMark.Active);
            _pageRows.Add(row);
            await Async.WaitForNextFrame(DestroyToken);
        }
        // Has to wait for the last row, as the height of the content and the furthest scroll
        // offset depend on all of them.
        ScrollToFirstIncompletePage();
    }

    private void ScrollToFirstIncompletePage()
    {
        var row = _pageRows.Find(category => !category.IsPageCompleted);
        if (row == null)
            return;
        // The distance from the top of the content down to the top of the row, with y growing
        // upwards. With the content's top at 0, the row at -400 and its top 50 above that, it is 0
        // + 400 - 50 = 350. If the list can scroll by 300 at most, it stops there.
        float heightAboveRow = CardList.Content.Rect.Max.Y - row.Node.Position.Y - row.Node.Rect.Max.Y;
        CardList.ScrollOffset = new(0, Math.Min(heightAboveRow, CardList.MaxScrollOffset.Y));
    }

    /// <summary>
    /// A common joker can become any card that is not golden; the other kind has no such limit.
    /// </summary>
    private bool CanJokerBecomeCard(AlbumCard card) => !IsCommonJoker || !card.IsGolden;

    private void OnCardClicked(AlbumCardView cardView)
    {
        // Golden cards stay in a common joker's list and can be clicked. Such a click shakes the
        // card and explains itself, and an earlier selection stays.
        if (!CanJokerBecomeCard(cardView.Card))
        {
            AnimationPreset.ShakeToShowNodeIsLocked(cardView.Node);
            ShopHelper.ShowWarningAtNode(cardView.Node, "key_warning_pick_common_joker_card");
            return;
        }
        SelectCard(cardView);
    }

    /// <summary>
    /// Null clears the selection: no icon matches it, so the marks go out in all rows and the
    /// choose button is disabled.
    /// </summary>
    private void SelectCard(AlbumCardView? cardView)
    {
        foreach (var category in _pageRows)
            category.MarkSelectedCard(cardView);
        _selectedCardView = cardView;
        ChooseCardButton.Interactable = cardView != null;
    }
}

/// <summary>A page of the album in the joker's list.</summary>
public sealed class CardAlbumJokerPageRow : Component
{
    private const float CardScale = 0.72f;

    public Label NameText = null!;
    public Label ProgressText = null!;
    public Picture Header = null!;

    public Node RewardArea = null!,
        RewardRow = null!,
        CompletedText = null!;
    public Node CardGrid = null!;

    /// <summary>
    /// The filter shows and hides Slot, while the selection shows and hides Marks.
    /// </summary>
    private readonly List<(Node Slot, AlbumCardView Icon, Node[] Marks)> _cardSlots = [];

    public bool IsPageCompleted { get; private set; }

    public void Initialize(CardAlbum album, CardCategoryConfig pageConfig, bool isCommonJoker, Action<AlbumCardView> onCardClicked)
    {
        NameText.Text = album.GetAlbumText($"key_category_{pageConfig.ID}");
        int ownedCardCount = album.AlbumEntity.GetOwnedCardCount(pageConfig.ID);
        // Measured against the configured cards: 9 owned of 9 hides the reward and shows the
        // completed text. It is worked out once here and not refreshed while the popup is open.
        IsPageCompleted = ownedCardCount >= pageConfig.Cards.Length;
        ProgressText.Text = $"{ownedCardCount}/{pageConfig.Cards.Length}";
        RewardArea.SetActive(!IsPageCompleted);
        CompletedText.SetActive(IsPageCompleted);
        CardAlbumPopupBase.ShowRewards(RewardRow, pageConfig.Reward);
        Header.Color = Color.Parse(album.Content.GetPageTheme(pageConfig.ID).Color);
        foreach (var card in album.GetCards(pageConfig))
            AddCardSlot(album, card, isCommonJoker, onCardClicked);
    }

    private void AddCardSlot(CardAlbum album, AlbumCard card, bool isCommonJoker, Action<AlbumCardView> onCardClicked)
    {
        var slot = ViewFactory.Create("JokerCard", CardGrid);
        var icon = slot.GetComponentInChildren<AlbumCardView>()!;
        icon.Node.SetScale(CardScale);
        icon.ShowCard(album, card);
        icon.NewBadge.SetActive(card.IsNewCard);
        // The lambda holds this slot's own icon, so the popup learns which view was clicked and
        // can mark that one.
        icon.CardButton.Clicked += () => onCardClicked(icon);
        // The lock is only a sign. The button still works, and the popup refuses the card when it
        // is clicked.
        slot.FindDescendant("Lock")!.SetActive(isCommonJoker && card.IsGolden);
        Node[] selectionMarks = [slot.FindDescendant("Ring")!, slot.FindDescendant("Tick")!];
        _cardSlots.Add((slot, icon, selectionMarks));
    }

    public void FilterCards(bool onlyMissing)
    {
        foreach (var (slot, icon, _) in _cardSlots)
            slot.SetActive(!onlyMissing || icon.Card.IsNewCard);
        // Relies on the slots having been switched just before. A page with no card left to show
        // loses its whole grid, but its header stays.
        CardGrid.SetActive(_cardSlots.Exists(card => card.Slot.Active));
    }

    public void MarkSelectedCard(AlbumCardView? selected)
    {
        foreach (var (_, icon, marks) in _cardSlots)
        foreach (var mark in marks)
            mark.SetActive(icon == selected);
    }
}
