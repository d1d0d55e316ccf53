/*
 * Lets the player exchange the dealt cards for gems or for watching an ad. A click goes through
 * OnReplaceClicked, which may first ask for a confirmation, to PayToReplaceCards. The gem path
 * pays and replaces within one change of the save, while the ad path continues in
 * OnCardReplacementAdWatched. Both end in ShowReplacedCards, which updates the button and turns
 * the cards over. The popup state is Opening during that animation and Claim again after it.
 */
namespace RibbonRoom;

// Replaces all cards of a pack by new random ones, a limited number of times.
public sealed partial class CardPackOpeningPopup : IEventReceiver<CardAlbumEvents.CardReplacementsRefilled>
{
    private const string CardReplacementReasonForAnalytics = "cardcollection_replace";

    public Button ReplaceCardsButton = null!;
    public Label RemainingCardReplacementsText = null!;
    public Label PriceTextOnReplaceButton = null!;
    public Node GemIconOnReplaceButton = null!;
    public Node AdIconOnReplaceButton = null!;
    public FeatureCountdownView CardReplacementsRefillCountdown = null!;

    public override bool IsOfferLostWhenDeclined => true;

    private bool IsReplacementPaidWithGems => Album.AlbumConfig.CardPackData.UseGemForReplace;

    /// <summary>
    /// Demanding Claim rules out a replacement while cards are being dealt or turned, and after
    /// they were collected.
    /// </summary>
    private bool CanReplaceCards => _popupState == PopupState.Claim && CardPackHandler.RemainingCardReplacementCount > 0;

    public void OnReplaceClicked()
    {
        if (!CanReplaceCards)
            return;
        // With ads there is no price to check here, so the answer is yes and the ad controller has
        // its say later.
        var canPay =
            !IsReplacementPaidWithGems
            || CurrentGame.Player!.Wallet.CanAfford(CollectableType.Gem, CardPackHandler.GetCardReplacementGemPrice());
        var wouldLoseNewCard = _cardViews.Exists(icon => icon.Card.IsNewCard);
        // The price is checked first, so nobody is asked to give up a new card for an exchange
        // they cannot pay.
        if (!canPay)
            ShopHelper.ShowWarningAtNode(ReplaceCardsButton.Node, "key_not_enough_gem");
        else if (wouldLoseNewCard)
            DeclineOfferPopup.Open(
                "card_pack_replace",
                this,
                "key_card_pack_replace_title",
                "key_card_pack_replace_desc",
                "key_card_pack_button_replace"
            );
        else
            PayToReplaceCards();
    }

    /// <summary>Called when the player replaces the cards although a new card would be lost.</summary>
    public override void OnOfferDeclined() => PayToReplaceCards();

    private void PayToReplaceCards()
    {
        // The album may have ended while the player was asked for a confirmation. Its packs then no longer exist.
        if (!this.IsAlive() || !Album.IsActive)
            return;
        // Checked again, because the state or the remaining count may have changed while the
        // confirmation was open.
        if (!CanReplaceCards)
            return;
        if (!IsReplacementPaidWithGems)
        {
            // Nothing is replaced yet when this returns. The callback does it once the ad was
            // watched.
            AdController.ShowRewardedAdOrWarning(ReplaceCardsButton.Node, CardReplacementReasonForAnalytics, OnCardReplacementAdWatched);
            return;
        }
        // Payment and replacement belong to one change of the save. If the gems cannot be spent,
        // the function returns false before any card is touched, and the cards on screen stay as
        // they are.
        var isPaid = CurrentGame.ChangeSaveOrRestore(() =>
        {
            if (
                !CurrentGame.Player!.Wallet.TrySpend(
                    CollectableType.Gem,
                    CardPackHandler.GetCardReplacementGemPrice(),
                    CardReplacementReasonForAnalytics
                )
            )
                return false;
            CardPackHandler.ReplaceCardsInPack();
            return true;
        });
        if (isPaid)
            ShowReplacedCards();
    }

    public void OnEvent(CardAlbumEvents.CardReplacementsRefilled e)
    {
        // Before the cards are dealt there is nothing to refresh: the button is still hidden, and
        // ShowCollectAndReplaceButtons reads the count anew later.
        if (_popupState == PopupState.Claim)
            ShowReplaceCardsButton();
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        // Frames may pass before Initialize has set the album, and CardPackHandler is reached
        // through it. The time is held at 0 if the refill is already due.
        if (CardReplacementsRefillCountdown.Node.Active && Album != null)
            CardReplacementsRefillCountdown.UpdateZeroPaddedCountdownText(Math.Max(0, CardPackHandler.MsUntilCardReplacementsRefill));
    }

    /// <summary>
    /// Shared by the code that shows the controls and the code that hides them, so a control added
    /// here takes part in both.
    /// </summary>
    private Node[] CollectAndReplaceControls =>
        [CollectButton.Node, ReplaceCardsButton.Node, RemainingCardReplacementsText.Node, CardReplacementsRefillCountdown.Node];

    private void ShowCollectAndReplaceButtons()
    {
        TapHintText.Text = Album.GetAlbumText("key_card_pack_tap_to_collect");
        // The hint is visible only without replacements, because a tap on the background collects
        // the cards only then.
        TapHintText.Fade(CardPackHandler.AreCardReplacementsEnabled ? 0 : 1, 0.2f);
        if (!CardPackHandler.AreCardReplacementsEnabled)
            return;
        foreach (var control in CollectAndReplaceControls)
        {
            control.SetActive(true);
            AnimationPreset.GetByName("PopIn").StartAnimation(control);
        }
        // Must follow the loop, which switches every control on. This call then hides either the
        // remaining count or the countdown.
        ShowReplaceCardsButton();
    }

    /// <summary>
    /// Also called after each replacement and refill. With 2 replacements left the button works and
    /// the count is shown; with 0 the button is disabled and the countdown takes the place of the
    /// count.
    /// </summary>
    private void ShowReplaceCardsButton()
    {
        int remainingCount = CardPackHandler.RemainingCardReplacementCount;
        ReplaceCardsButton.Interactable = remainingCount > 0;
        GemIconOnReplaceButton.SetActive(IsReplacementPaidWithGems);
        AdIconOnReplaceButton.SetActive(!IsReplacementPaidWithGems);
        PriceTextOnReplaceButton.Text = NumberFormatter.Format(CardPackHandler.GetCardReplacementGemPrice());
        PriceTextOnReplaceButton.Node.SetActive(IsReplacementPaidWithGems);
        RemainingCardReplacementsText.Text = Album.GetAlbumText("key_card_pack_slot", remainingCount);
        RemainingCardReplacementsText.Node.SetActive(remainingCount > 0);
        CardReplacementsRefillCountdown.Node.SetActive(remainingCount == 0);
    }

    /// <summary>If the album has ended during the ad, nothing happens.</summary>
    private void OnCardReplacementAdWatched()
    {
        if (!this.IsAlive() || !Album.IsActive || _popupState != PopupState.Claim)
            return;
        CurrentGame.ChangeSaveOrRestore(CardPackHandler.ReplaceCardsInPack);
        ShowReplacedCards();
    }

    /// <summary>
    /// The button is updated before the cards turn, so the used replacement shows at once.
    /// </summary>
    private void ShowReplacedCards()
    {
        ShowReplaceCardsButton();
        RunOrClose(PlayCardReplacement());
    }

    private async Task PlayCardReplacement()
    {
        using var hold = InputBlocker.Block();
        // Leaving Claim makes collecting, replacing and escaping do nothing until the new cards
        // lie open.
        _popupState = PopupState.Opening;
        SoundEffects.Play(SoundController.Sounds.CardCollectionCardPackTurn);
        await Task.WhenAll(_cardViews.Select(icon => icon.FlipOver(() => icon.ShowBack())));
        await Async.Delay(0.15f, DestroyToken);
        SoundEffects.Play(SoundController.Sounds.CardCollectionCardReplaceShine);
        // The views are reused and paired with the new cards by position. Zip drops what has no
        // partner, so the pack must keep its number of cards.
        await Task.WhenAll(_cardViews.Zip(CardPackHandler.CardsInPack, (icon, card) => icon.FlipOver(() => icon.ShowCard(Album, card))));
        _cardViews.ForEach(icon => VisualEffects.Play("CollectSparks", icon.Node.WorldPosition, CardArea));
        // The views hold the new cards by now, so the badges are chosen afresh.
        ShowNewBadges();
        _popupState = PopupState.Claim;
    }
}
