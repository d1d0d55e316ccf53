/*
 * Plays the opening of a card pack: a tap starts the tearing animation, a signal from that
 * animation throws the cards to their places, and collecting books them and hands them over.
 * _popupState moves forward through its four values and gates the taps, the back action and the
 * handling of an ended album. Initialize has to run first, because it listens to the figure's
 * signal and to the background tap. ThrowCards fills _cardIcons, which StampNewCards and Collect
 * then read.
 */
namespace RibbonRoom;

/// <summary>A pack is torn open, throws its cards, and hands them over to the book.</summary>
public sealed partial class CardCollectionCardPackRewardPopup : CardCollectionPopup
{
    private const int OpeningSignal = 1;

    public Figure CardPackFigure = null!;
    public Group Shine = null!;

    /// <summary>Of a pack with one star, with two, and so on.</summary>
    public List<Color> Shines = [];
    public Label HeaderText = null!;
    public Label TapToText = null!;
    public Node CardsSpawnRect = null!;
    public Button BackClickButton = null!;
    public Button CollectButton = null!;

    private readonly List<CardCollectionCardIcon> _cardIcons = [];
    private PopupState _popupState;

    private enum PopupState
    {
        TapToOpen,
        Opening,
        Claim,
        Collected,
    }

    /// <summary>Left before the cards are taken, the pack stays where it lay, with the same cards in it.</summary>
    public override Action BackAction => _popupState is PopupState.TapToOpen or PopupState.Claim ? ClosePopupClick : StayOpen;

    public override bool FillsScreen => true;

    protected override string Kind => "card_pack_reward";

    private CardCollectionCardPackRewardController Packs => Handler.CardPackRewardController;

    public override void Initialize(CardCollectionHandler handler)
    {
        base.Initialize(handler);
        HeaderText.Text = handler.Text("key_card_pack_open_title");
        CardPackFigure.SetSkins(Packs.NormalCardPack.ItemSetIDLevel);
        // The clamp keeps the index inside the list: with five shines, 0 stars gives index 0 and 7
        // stars gives index 4. Shines needs at least one entry, as Math.Clamp throws when the
        // upper bound is below 1.
        var shine = Shines[Math.Clamp(Packs.NormalCardPack.StarCount, 1, Shines.Count) - 1];
        Shine.Node.GetInChildren<Picture>()!.Color = shine;
        Shine.Node.GetInChildren<Particles>()!.Colors = [shine, Color.White];
        CardPackFigure.Play("UP");
        CardPackFigure.Queue("IDLE", loop: true);
        // The throw hangs on the animation and not on the tap, so the cards come out at the moment
        // the figure signals. Without that signal the popup stays in Opening.
        CardPackFigure.Signalled += (_, signal) =>
        {
            if (signal == OpeningSignal)
                ThrowCards().Forget();
        };
        CollectButton.Node.SetActive(false);
        ReplaceButton.Node.SetActive(false);
        BackClickButton.Clicked += OnBackClicked;
    }

    public void OnCollectClicked()
    {
        if (_popupState != PopupState.Claim)
            return;
        // Set before the claim, so a second click stops at the guard above and the pack is claimed
        // once.
        _popupState = PopupState.Collected;
        // Booked before anything moves: whatever happens to the show, the cards are in the book.
        Packs.ClaimCardPackReward();
        Collect().Forget();
    }

    protected override void OnAlbumEnded()
    {
        // After the claim the end of the album no longer reaches the base handling, and Collect
        // carries the popup to its finish.
        if (_popupState != PopupState.Collected)
            base.OnAlbumEnded();
    }

    private void OnBackClicked()
    {
        if (_popupState == PopupState.TapToOpen)
            OpenCardPack();
        else if (!Packs.UseReplace)
        {
            SoundRaiser.RaiseButtonPress();
            OnCollectClicked();
        }
    }

    private void OpenCardPack()
    {
        _popupState = PopupState.Opening;
        SoundRaiser.Raise(SoundController.Sounds.CardCollectionCardPackRipping);
        TapToText.Fade(0, 0.15f);
        HeaderText.Fade(0, 0.3f);
        // The shine is gone for good after the fade, so nothing may touch it from here on.
        Shine.Fade(0, 0.25f).OnComplete(Shine.Node.Destroy);
        CardPackFigure.Play("OPEN");
    }

    private async Task ThrowCards()
    {
        using var hold = ScreenInput.Hold();
        SoundRaiser.Raise(SoundController.Sounds.CardCollectionCardPackThrow);
        Effects.Play("Confetti", CardPackFigure.Node.WorldPosition);
        // Places and cards are matched by index, so the layout must give a place for each card in
        // the list.
        var places = CardLayout.For(Packs.RewardCardViewList.Count);
        foreach (var (i, card) in Packs.RewardCardViewList.Index())
        {
            var icon = Views.Create<CardCollectionCardIcon>(nameof(CardCollectionCardIcon), CardsSpawnRect);
            icon.Show(Handler, card);
            icon.CardButton.Enabled = false;
            _cardIcons.Add(icon);
            Throw(icon.Node, places[i]);
        }
        // Waits until the last row has landed. Claim is set at the very end, so nothing can be
        // collected while cards are still in the air.
        await Async.Delay(CardLayout.ThrowSeconds(_cardIcons.Count), Life);
        CardPackFigure.Node.SetActive(false);
        StampNewCards();
        ShowButtons();
        _popupState = PopupState.Claim;
    }

    /// <summary>Up out of the pack in a fan with the others of its row, and down to its place.</summary>
    private static void Throw(Node card, CardPlace place)
    {
        // Rows leave one after the other: row 0 at once, row 2 after two gaps.
        float delay = place.Row * CardLayout.RowGap;
        card.AnchoredPosition = new(0, -80);
        card.SetScale(0);
        card.Rotation = -place.Fan;
        // The further out a card fans, the lower it rises, which bends the row into an arc: a fan
        // of 0 goes to (0, 420), a fan of 10 to (160, 370), and -10 to (-160, 370).
        card.MoveAnchored(new(place.Fan * 16, 420 - MathF.Abs(place.Fan) * 5), CardLayout.RiseSeconds).With(Ease.OutCubic).Delay(delay);
        card.ScaleTo(place.Scale * 0.86f, CardLayout.RiseSeconds).With(Ease.OutBack).Delay(delay);
        // The second leg starts exactly when the rise ends, so two tweens never pull at position
        // or scale together.
        card.MoveAnchored(place.Position, CardLayout.SettleSeconds).With(Ease.InOutCubic).Delay(delay + CardLayout.RiseSeconds);
        card.ScaleTo(place.Scale, CardLayout.SettleSeconds).With(Ease.OutBack).Delay(delay + CardLayout.RiseSeconds);
        card.Rotate(place.Tilt, CardLayout.SettleSeconds).With(Ease.OutBack).Delay(delay + CardLayout.RiseSeconds);
    }

    private void HideButtons()
    {
        foreach (var button in new[] { CollectButton.Node, ReplaceButton.Node, ReplaceSlotText.Node, ReplaceClock.Node })
            button.ScaleTo(0, 0.15f);
        TapToText.Fade(0, 0.15f);
    }

    private void StampNewCards()
    {
        int stamped = 0;
        // The counter goes up for new cards alone, so their stamps follow at 0, 0.1 and 0.2
        // seconds however many old cards lie between.
        foreach (var icon in _cardIcons.Where(icon => icon.Card.IsNewCard))
            icon.ShowNew(0.1f * stamped++);
    }

    private async Task Collect()
    {
        using var hold = ScreenInput.Hold();
        HideButtons();
        // Cards the player already had turn into stars before the handover. Without any, the sound
        // and both waits are skipped.
        if (_cardIcons.FindAll(icon => icon.Card.IsTaken) is { Count: > 0 } doubles)
        {
            SoundRaiser.Raise(SoundController.Sounds.CardCollectionCardToStar);
            await Task.WhenAll(doubles.Select(icon => icon.TurnIntoStars()));
            await Async.Delay(0.45f, Life);
        }
        HandOver(_cardIcons.Select(icon => icon.Node));
    }
}
