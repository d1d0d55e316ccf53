/*
 * Leads from the picked card to the reward: taking shows it large over the list, cancelling
 * returns to the list, and confirming claims it and starts Reveal, after which continuing hands it
 * over. _isConfirmed divides the course in two: before it the player can still go back, and after
 * it the back action, the deadline and the end of the album no longer close the popup.
 * InitializeConfirmation sets the starting state with the overlay hidden.
 */
namespace RibbonRoom;

// The chosen card is shown large, confirmed, and turned over.
public sealed partial class CardCollectionJokerRewardPopup
{
    private const float BeforeTurn = 0.35f;

    public Node ListScreen = null!;
    public Node ConfirmOverlay = null!;
    public Node ConfirmButtons = null!;
    public Label ConfirmTitleText = null!;
    public Label ConfirmInfoText = null!;
    public CardCollectionCardIcon ConfirmCard = null!;
    public Button ContinueOverlayButton = null!;
    public Label TapToContinueText = null!;

    private bool _isConfirmed;

    /// <summary>The question and what follows take the place of the list, and of the screen.</summary>
    public override bool FillsScreen => ConfirmOverlay.Active;

    public void OnTakeClicked()
    {
        if (_selected == null)
            return;
        ConfirmCard.Show(Handler, _selected.Card);
        ConfirmOverlay.SetActive(true);
        // The list is hidden when the animation ends, not before, so it stays visible behind the
        // opening overlay. The overlay's state is read at that moment, so after a cancel halfway
        // through the list stays on.
        AnimationLoop
            .Named("FullScreenOpen")
            .StartAnim(ConfirmOverlay, ConfirmOverlay.GetOrAdd<Group>())
            .OnComplete(() => ListScreen.SetActive(!ConfirmOverlay.Active));
    }

    public void OnCancelClicked()
    {
        // The closing animation plays on a picture of the overlay, taken while it is still active.
        // The real overlay can then go at once, and FillsScreen with it, and the picture is
        // destroyed at the end.
        var question = PopupCloseAnimation.PictureOf(ConfirmOverlay, Node.Parent!);
        AnimationLoop.Named("FullScreenClose").StartAnim(question.Node, question).OnComplete(question.Node.Destroy);
        ConfirmOverlay.SetActive(false);
        ListScreen.SetActive(true);
    }

    public void OnConfirmClicked()
    {
        if (_isConfirmed)
            return;
        // Set before the claim, so a second click cannot claim another time.
        _isConfirmed = true;
        Handler.CardPackRewardController.ClaimJokerReward(ConfirmCard.Card);
        Reveal().Forget();
    }

    public void OnContinueClicked() => Collect().Forget();

    private void InitializeConfirmation()
    {
        ConfirmTitleText.Text = Handler.Text("key_joker_popup_confirm_title");
        ConfirmInfoText.Text = Handler.Text("key_joker_popup_confirm_info");
        ConfirmCard.CardButton.Enabled = false;
        ConfirmOverlay.SetActive(false);
        ContinueOverlayButton.Node.SetActive(false);
    }

    private void GoBack()
    {
        // Going back peels off one layer: first the question, then the popup itself.
        if (ConfirmOverlay.Active)
            OnCancelClicked();
        else
            ClosePopupClick();
    }

    private async Task Reveal()
    {
        using var hold = ScreenInput.Hold();
        ConfirmButtons.SetActive(false);
        ConfirmTitleText.Text = Handler.Text("key_joker_popup_reward_title");
        ConfirmInfoText.Text = Handler.Text("key_joker_popup_reward_info");
        // The card first shows its back, with the picture of the joker's item, and Turn is given
        // ShowFace to bring up the chosen card.
        ConfirmCard.ShowBack(Handler.CardPackRewardController.SelectedJokerCardPack.Item.GetItemInfoSprite());
        SoundRaiser.Raise(SoundController.Sounds.CardCollectionJokerCardTurn);
        await ConfirmCard.Node.PunchRotation(8, BeforeTurn).Wait(Life);
        SoundRaiser.Raise(SoundController.Sounds.CardCollectionCardPackTurn);
        await ConfirmCard.Turn(ConfirmCard.ShowFace);
        SoundRaiser.Raise(SoundController.Sounds.CardCollectionJokerCardShine);
        Effects.Play("Confetti", ConfirmCard.Node.WorldPosition);
        if (ConfirmCard.Card.IsNewCard)
            ConfirmCard.ShowNew();
        // The button is already active here, but the input hold lasts until the text below has
        // faded in.
        ContinueOverlayButton.Node.SetActive(true);
        TapToContinueText.Alpha = 0;
        await TapToContinueText.Fade(1, 0.3f).Wait(Life);
    }

    private async Task Collect()
    {
        using var hold = ScreenInput.Hold();
        // Hidden first, so that a further tap cannot start a second handover.
        ContinueOverlayButton.Node.SetActive(false);
        // A card the player already had is turned into stars before it is handed over.
        if (ConfirmCard.Card.IsTaken)
        {
            SoundRaiser.Raise(SoundController.Sounds.CardCollectionCardToStar);
            await ConfirmCard.TurnIntoStars();
        }
        HandOver([ConfirmCard.Node]);
    }
}
