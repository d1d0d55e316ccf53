/*
 * Lets the player trade a joker for one card of the album. Initialize sets the texts and the
 * filter and starts FillList, which adds one row per category to _categories, a frame apart. The
 * rows report clicks to OnCardClicked, and Select keeps _selected, the marks and the take button
 * in step. UpdateTick closes the popup when time runs out, unless the choice is confirmed. Each
 * row builds its own cards, and the popup drives it through Filter and Mark.
 */
namespace RibbonRoom;

/// <summary>A joker becomes the card that the player picks from the whole album.</summary>
public sealed partial class CardCollectionJokerRewardPopup : CardCollectionPopup
{
    private const float ClockHeight = 56;

    public Picture HeaderRibbonImage = null!;
    public Label InfoText = null!;
    public ScrollView List = null!;
    public Button ShowCardsButton = null!;
    public Node ShowCardsTick = null!;
    public Label ShowCardsText = null!;
    public Button TakeButton = null!;
    public Label TakeButtonText = null!;

    private readonly List<CardCollectionJokerRewardCategoryInfo> _categories = [];
    private CardCollectionCardIcon? _selected;

    public override Action BackAction => _isConfirmed ? StayOpen : GoBack;

    protected override string Kind => "joker_card_reward";

    /// <summary>
    /// A common joker cannot buy golden cards: they are locked in the rows, refused on click and
    /// left out when the filter's start value is worked out.
    /// </summary>
    private bool IsCommonJoker => Handler.CardPackRewardController.SelectedJokerCardPack.CardType == CardType.Common;

    public override void Initialize(CardCollectionHandler handler)
    {
        base.Initialize(handler);
        TitleText?.Text = handler.Text(IsCommonJoker ? "key_joker_popup_title_common" : "key_joker_popup_title_golden");
        if (!IsCommonJoker)
            HeaderRibbonImage.Sprite = Sprite.Get("ribbon-gold");
        InfoText.Text = handler.Text("key_joker_popup_top_info");
        ShowCardsText.Text = handler.Text("key_joker_popup_bottom_info");
        TakeButtonText.Text = handler.Text("key_joker_popup_button_take");
        // A JokerEndTime of 0 means no deadline: the clock is hidden, the list keeps its full
        // height and UpdateTick leaves early.
        if (handler.CardPackRewardController.JokerEndTime > 0)
            MakeRoomForClock();
        else
            Countdown?.Node.SetActive(false);
        InitializeConfirmation();

        // Without a card to give, the missing ones would be an empty list.
        bool onlyMissing = handler
            .Album.Categories.SelectMany(handler.GetCards)
            .Any(card => card.IsNewCard && !(IsCommonJoker && card.IsGolden));
        ShowCardsTick.SetActive(onlyMissing);
        Select(null);
        // FillList runs up to its first await right here and reads the tick for its first row, so
        // the tick has to be set before this call.
        FillList().Forget();
    }

    public void OnShowCardsClicked()
    {
        ShowCardsTick.SetActive(!ShowCardsTick.Active);
        // This reaches the rows made so far. Those that FillList still has to add read the tick
        // themselves.
        _categories.ForEach(category => category.Filter(ShowCardsTick.Active));
        // The chosen card may just have been filtered out of sight, so the choice is dropped.
        Select(null);
    }

    protected override void OnAlbumEnded()
    {
        if (!_isConfirmed)
            base.OnAlbumEnded();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        // The pattern also fails while Handler is null, so a tick before Initialize does nothing
        // here.
        if (Handler is not { CardPackRewardController.JokerEndTime: > 0 and var end } || _isConfirmed)
            return;
        // The earlier of two ends counts: with 5000 left for the joker and 3000 for the album, the
        // clock shows 3000. Below zero it shows 0.
        long left = Math.Min(end - DateUtils.CurrentMillisecond(), Handler.RemainingTime);
        Countdown?.SetCountdownOnly2TimeScope(Math.Max(0, left));
        if (left < 1)
            ClosePopupClick();
    }

    private void MakeRoomForClock()
    {
        // The list loses 56 in height and moves down by 28. For a node placed by its centre this
        // leaves the bottom edge where it was and frees the whole 56 at the top.
        List.Node.Size -= new Vector2(0, ClockHeight);
        List.Node.AnchoredPosition -= new Vector2(0, ClockHeight / 2);
    }

    // A page with each frame, so that the popup opens without a jolt.
    private async Task FillList()
    {
        foreach (var category in Handler.Album.Categories)
        {
            var row = Views.Create<CardCollectionJokerRewardCategoryInfo>(nameof(CardCollectionJokerRewardCategoryInfo), List.Content);
            row.Initialize(Handler, category, IsCommonJoker, OnCardClicked);
            row.Filter(ShowCardsTick.Active);
            _categories.Add(row);
            await Async.NextFrame(Life);
        }
        // The first page that still lacks something comes to the top.
        if (_categories.Find(category => !category.IsCompleted) is { } first)
        {
            // The distance from the top of the content to the top of the row: with the content's
            // top at 1000, the row at 300 and its own top 100 above that, it is 600. It is capped
            // at the scroll range, so a late row does not pull the list past its end. With all
            // pages complete the list is not moved.
            float above = List.Content.Rect.Max.Y - first.Node.Position.Y - first.Node.Rect.Max.Y;
            List.Offset = new(0, Math.Min(above, List.Range.Y));
        }
    }

    private void OnCardClicked(CardCollectionCardIcon icon)
    {
        // A refused card leaves the earlier choice as it was.
        if (IsCommonJoker && icon.Card.IsGolden)
        {
            AnimationLoop.Refuse(icon.Node);
            ShopHandler.Warn(icon.Node, "key_warning_pick_common_joker_card");
            return;
        }
        Select(icon);
    }

    private void Select(CardCollectionCardIcon? icon)
    {
        foreach (var category in _categories)
            category.Mark(icon);
        _selected = icon;
        TakeButton.Interactable = icon != null;
    }
}

/// <summary>A page of the album in the joker's list.</summary>
public sealed class CardCollectionJokerRewardCategoryInfo : Component
{
    private const float CardScale = 0.72f;

    public Label NameText = null!;
    public Label ProgressText = null!;
    public Picture Header = null!;

    /// <summary>What the full page pays, or that it is full.</summary>
    public Node Prize = null!,
        Rewards = null!,
        ClosedText = null!;
    public Node Cards = null!;

    /// <summary>
    /// Each slot with its icon and the two marks, ring and tick, that show it as chosen.
    /// </summary>
    private readonly List<(Node Slot, CardCollectionCardIcon Icon, Node[] Marks)> _cards = [];

    public bool IsCompleted { get; private set; }

    public void Initialize(
        CardCollectionHandler album,
        CardCategoryConfig category,
        bool isCommonJoker,
        Action<CardCollectionCardIcon> clicked
    )
    {
        NameText.Text = album.Text($"key_category_{category.ID}");
        int taken = album.AlbumEntity.GetTakenCardCount(category.ID);
        // A page without cards counts as complete too, since 0 of 0 are taken.
        IsCompleted = taken >= category.Cards.Length;
        ProgressText.Text = $"{taken}/{category.Cards.Length}";
        Prize.SetActive(!IsCompleted);
        ClosedText.SetActive(IsCompleted);
        CardCollectionPopup.ShowRewards(Rewards, category.Reward);
        Header.Color = Color.Parse(album.Content.PageOf(category.ID).Color);
        foreach (var card in album.GetCards(category))
        {
            var slot = Views.Create("JokerCard", Cards);
            var icon = slot.GetInChildren<CardCollectionCardIcon>()!;
            icon.Node.SetScale(CardScale);
            icon.Show(album, card);
            icon.NewBadge.SetActive(card.IsNewCard);
            icon.CardButton.Clicked += () => clicked(icon);
            // The lock is a sign and does not block the click, which still goes to the popup and
            // is refused there with a warning.
            slot.Find("Lock")!.SetActive(isCommonJoker && card.IsGolden);
            _cards.Add((slot, icon, [slot.Find("Ring")!, slot.Find("Tick")!]));
        }
    }

    public void Filter(bool onlyMissing)
    {
        foreach (var (slot, icon, _) in _cards)
            slot.SetActive(!onlyMissing || icon.Card.IsNewCard);
        // When the filter leaves no slot, the card area goes as well, while the row and its header
        // remain.
        Cards.SetActive(_cards.Exists(card => card.Slot.Active));
    }

    public void Mark(CardCollectionCardIcon? selected)
    {
        // One icon at most can match, so the old choice loses its marks in the same pass. Null
        // matches none and clears them all.
        foreach (var (_, icon, marks) in _cards)
        foreach (var mark in marks)
            mark.SetActive(icon == selected);
    }
}
