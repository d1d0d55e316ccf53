/*
 * Leads a card pack through the states TapToOpen, Opening, Claim and Collected. The first tap on
 * the background plays the opening clip, whose event starts DealCards, and that ends in Claim.
 * Collecting saves the cards first and then plays CollectCards, which closes the popup; a
 * replacement goes back to Opening for a while. The state decides which input counts, so each
 * handler checks it before it acts. The pack itself belongs to the album's CardPackHandler.
 */
namespace RibbonRoom;

/// <summary>Opens a card pack, shows its cards, and moves them to the album.</summary>
public sealed partial class CardPackOpeningPopup : CardAlbumPopupBase
{
    /// <summary>
    /// The figure's clips may raise other events too; the one with this number starts the dealing.
    /// </summary>
    private const int PackOpenedClipEventId = 1;

    public Figure CardPackFigure = null!;
    public Group PackGlow = null!;

    /// <summary>The glow of packs with one star, two stars, and so on.</summary>
    public List<Color> GlowColorsByStarCount = [];
    public Label HeaderText = null!;
    public Label TapHintText = null!;
    public Node CardArea = null!;
    public Button BackgroundButton = null!;
    public Button CollectButton = null!;

    /// <summary>
    /// In the order of the cards in the pack, on which the replacement relies.
    /// </summary>
    private readonly List<AlbumCardView> _cardViews = [];
    /// <summary>
    /// Starts as TapToOpen, because that is the enum's first value. Another first value would
    /// change how the popup begins.
    /// </summary>
    private PopupState _popupState;

    private enum PopupState
    {
        TapToOpen,
        Opening,
        Claim,
        Collected,
    }

    /// <summary>If the player leaves before collecting the cards, the pack is kept with the same cards.</summary>
    public override Action EscapeOrOutsideClickAction =>
        _popupState is PopupState.TapToOpen or PopupState.Claim ? OnCloseClicked : DoNothing;

    public override bool FillsScreen => true;

    protected override string NameSuffixForAnalytics => "card_pack_reward";

    private CardPackHandler CardPackHandler => Album.CardPackHandler;

    public override void Initialize(CardAlbum album)
    {
        base.Initialize(album);
        HeaderText.Text = album.GetAlbumText("key_card_pack_open_title");
        CardPackFigure.SetSkins(CardPackHandler.OpenedPack.ItemSetIDLevel);
        ShowPackGlow();
        StartPackOpeningAnimation();
        CollectButton.Node.SetActive(false);
        ReplaceCardsButton.Node.SetActive(false);
        BackgroundButton.Clicked += OnBackgroundClicked;
    }

    private void ShowPackGlow()
    {
        // Star counts outside the list take the nearest colour: with 5 colours, 7 stars use the
        // fifth and 0 stars the first. The list needs at least one colour, or Clamp throws.
        int packStarCount = Math.Clamp(CardPackHandler.OpenedPack.StarCount, 1, GlowColorsByStarCount.Count);
        var glowColor = GlowColorsByStarCount[packStarCount - 1];
        PackGlow.Node.GetComponentInChildren<Picture>()!.Color = glowColor;
        PackGlow.Node.GetComponentInChildren<Particles>()!.Colors = [glowColor, Color.White];
    }

    private void StartPackOpeningAnimation()
    {
        CardPackFigure.PlayClip("UP");
        CardPackFigure.QueueClip("IDLE", loop: true);
        // Subscribed before the player can tap, so the event of the opening clip is not missed.
        CardPackFigure.ClipEventRaised += (_, signal) =>
        {
            if (signal == PackOpenedClipEventId)
                RunOrClose(DealCards());
        };
    }

    public void OnCollectClicked()
    {
        if (_popupState != PopupState.Claim)
            return;
        // Set before the claim, so a second click is refused and OnAlbumEnded leaves the popup
        // open for the animation if the album ends from here on.
        _popupState = PopupState.Collected;
        try
        {
            // The cards are saved before the animation, which may be interrupted.
            CardPackHandler.ClaimCardsInPack();
        }
        catch
        {
            // A failed claim makes the cards collectable again. The exception goes on to the
            // caller, and no animation starts.
            _popupState = PopupState.Claim;
            throw;
        }
        RunOrClose(CollectCards());
    }

    /// <summary>
    /// After collecting, CollectCards closes the popup itself. Closing it here would cut the
    /// animation short.
    /// </summary>
    protected override void OnAlbumEnded()
    {
        if (_popupState != PopupState.Collected)
            base.OnAlbumEnded();
    }

    private void OnBackgroundClicked()
    {
        if (_popupState == PopupState.TapToOpen)
            OpenCardPack();
        else if (!CardPackHandler.AreCardReplacementsEnabled)
        {
            SoundEffects.PlaySoundOfButtonPress();
            OnCollectClicked();
        }
    }

    /// <summary>
    /// Does not deal the cards itself. They follow when the clip raises its event.
    /// </summary>
    private void OpenCardPack()
    {
        _popupState = PopupState.Opening;
        SoundEffects.Play(SoundController.Sounds.CardCollectionCardPackRipping);
        TapHintText.Fade(0, 0.15f);
        HeaderText.Fade(0, 0.3f);
        PackGlow.Fade(0, 0.25f).OnComplete(PackGlow.Node.Destroy);
        CardPackFigure.PlayClip("OPEN");
    }

    private void HideCollectAndReplaceButtons()
    {
        foreach (var control in CollectAndReplaceControls)
            control.ScaleTo(0, 0.15f);
        TapHintText.Fade(0, 0.15f);
    }

    private async Task CollectCards()
    {
        using var hold = InputBlocker.Block();
        HideCollectAndReplaceButtons();
        // Only cards the player already had turn into stars. A pack of new cards skips this step
        // and its delay.
        var duplicates = _cardViews.FindAll(icon => !icon.Card.IsNewCard);
        if (duplicates.Count > 0)
        {
            SoundEffects.Play(SoundController.Sounds.CardCollectionCardToStar);
            await Task.WhenAll(duplicates.Select(icon => icon.TurnIntoStars()));
            await Async.Delay(0.45f, DestroyToken);
        }
        CloseAndFlyCardsToAlbum(_cardViews.Select(icon => icon.Node));
    }
}
