/*
 * Runs the popup's second step, in which the chosen card is shown large and turned over.
 * OnChooseCardClicked takes the card selected in the list into ConfirmedCardView, and
 * OnCancelClicked leads back to the list. OnConfirmClicked claims the card first and reveals it
 * afterwards; the continue button, shown at the end of the reveal, then collects it and closes the
 * popup. Once _isCardConfirmed is set, going back, the joker's countdown and the album's end no
 * longer interrupt these steps.
 */
namespace RibbonRoom;

// Enlarges the chosen card, and turns it over after a confirmation.
public sealed partial class CardAlbumJokerPopup
{
    private const float DelayBeforeFlipSeconds = 0.35f;

    public Node CardListScreen = null!;
    public Node ConfirmOverlay = null!;
    public Node ConfirmButtons = null!;
    public Label ConfirmTitleText = null!;
    public Label ConfirmInfoText = null!;
    public AlbumCardView ConfirmedCardView = null!;
    public Button TapToContinueButton = null!;
    public Label TapToContinueText = null!;

    private bool _isCardConfirmed;

    public override bool FillsScreen => ConfirmOverlay.Active;

    public void OnChooseCardClicked()
    {
        if (_selectedCardView == null)
            return;
        ConfirmedCardView.ShowCard(Album, _selectedCardView.Card);
        ConfirmOverlay.SetActive(true);
        // The list stays visible behind the overlay until the animation is over. The overlay's
        // state is read at that moment, so a cancel in the meantime does not hide the list.
        AnimationPreset
            .GetByName("FullScreenOpen")
            .StartAnimation(ConfirmOverlay, ConfirmOverlay.GetOrAddComponent<Group>())
            .OnComplete(() => CardListScreen.SetActive(!ConfirmOverlay.Active));
    }

    public void OnCancelClicked()
    {
        // The overlay is switched off at once, so a picture of it plays the closing animation and
        // is destroyed afterwards. It has to be made while the overlay is still active.
        var question = PopupCloseAnimation.CreatePictureOfNode(ConfirmOverlay, Node.Parent!);
        AnimationPreset.GetByName("FullScreenClose").StartAnimation(question.Node, question).OnComplete(question.Node.Destroy);
        ConfirmOverlay.SetActive(false);
        CardListScreen.SetActive(true);
    }

    public void OnConfirmClicked()
    {
        if (_isCardConfirmed)
            return;
        // Set before the claim, so that a further click returns early and the joker is claimed
        // once.
        _isCardConfirmed = true;
        try
        {
            Album.CardPackHandler.ClaimJokerCard(ConfirmedCardView.Card);
        }
        catch
        {
            // A claim that throws leaves the card unconfirmed, so the player can try again or go
            // back.
            _isCardConfirmed = false;
            throw;
        }
        RunOrClose(RevealCard());
    }

    public void OnContinueClicked() => RunOrClose(CollectCard());

    private void InitializeConfirmation()
    {
        ConfirmTitleText.Text = Album.GetAlbumText("key_joker_popup_confirm_title");
        ConfirmInfoText.Text = Album.GetAlbumText("key_joker_popup_confirm_info");
        // The enlarged card is only looked at; its button must not react as those in the list do.
        ConfirmedCardView.CardButton.Enabled = false;
        ConfirmOverlay.SetActive(false);
        TapToContinueButton.Node.SetActive(false);
    }

    /// <summary>
    /// Leads from the question to the list, and from the list out of the popup.
    /// </summary>
    private void GoBackOneStep()
    {
        if (ConfirmOverlay.Active)
            OnCancelClicked();
        else
            OnCloseClicked();
    }

    private async Task RevealCard()
    {
        // Input stays blocked until the method is left, even by an exception, so no click can cut
        // into the reveal.
        using var hold = InputBlocker.Block();
        ShowBackOfConfirmedCard();
        SoundEffects.Play(SoundController.Sounds.CardCollectionJokerCardTurn);
        await ConfirmedCardView.Node.PunchRotation(8, DelayBeforeFlipSeconds).WaitForEnd(DestroyToken);
        SoundEffects.Play(SoundController.Sounds.CardCollectionCardPackTurn);
        await ConfirmedCardView.FlipOver(ConfirmedCardView.ShowFront);
        SoundEffects.Play(SoundController.Sounds.CardCollectionJokerCardShine);
        VisualEffects.Play("Confetti", ConfirmedCardView.Node.WorldPosition);
        if (ConfirmedCardView.Card.IsNewCard)
            ConfirmedCardView.ShowNewBadge();
        await ShowContinueButton();
    }

    private async Task ShowContinueButton()
    {
        TapToContinueButton.Node.SetActive(true);
        TapToContinueText.Alpha = 0;
        await TapToContinueText.Fade(1, 0.3f).WaitForEnd(DestroyToken);
    }

    private void ShowBackOfConfirmedCard()
    {
        ConfirmButtons.SetActive(false);
        ConfirmTitleText.Text = Album.GetAlbumText("key_joker_popup_reward_title");
        ConfirmInfoText.Text = Album.GetAlbumText("key_joker_popup_reward_info");
        // The opened joker is read here after the claim, so ClaimJokerCard has to leave it in
        // place.
        ConfirmedCardView.ShowBack(Album.CardPackHandler.OpenedJoker.Item.GetSprite());
    }

    private async Task CollectCard()
    {
        using var hold = InputBlocker.Block();
        TapToContinueButton.Node.SetActive(false);
        // A double turns into stars first, and the popup closes only when that has ended.
        if (ConfirmedCardView.Card.IsOwned)
        {
            SoundEffects.Play(SoundController.Sounds.CardCollectionCardToStar);
            await ConfirmedCardView.TurnIntoStars();
        }
        CloseAndFlyCardsToAlbum([ConfirmedCardView.Node]);
    }
}
