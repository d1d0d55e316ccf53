/*
 * Lets the player swap the drawn cards for new ones, paid with gems or by watching an ad.
 * OnReplaceClicked checks the request and may ask for confirmation; GiveUp takes the payment, and
 * Replace updates the pack and starts the turning. Replacing is possible only in the Claim state
 * with slots left. TurnCards leaves that state while the cards turn and restores it at the end.
 */
namespace RibbonRoom;

// A few times the player can have all cards drawn anew.
public sealed partial class CardCollectionCardPackRewardPopup : IEventReceiver<CardCollectionEvent.CardPackRewardReplaceReset>
{
    private const string ReplaceTrigger = "cardcollection_replace";

    public Button ReplaceButton = null!;
    public Label ReplaceSlotText = null!;
    public Label ReplaceGemText = null!;
    public Node ReplaceGemMark = null!;
    public Node ReplaceAdMark = null!;
    public CountdownBackgroundController ReplaceClock = null!;

    public override bool IsLostByGivingUp => true;

    /// <summary>
    /// Read afresh on each use, so the button and the payment follow the pack's current data.
    /// </summary>
    private bool UseGems => Handler.Album.CardPackData.UseGemForReplace;

    public void OnReplaceClicked()
    {
        if (_popupState != PopupState.Claim || Packs.LeftSlotCount == 0)
            return;
        // Checked before the question, so a player short of gems is not asked to give up cards for
        // nothing.
        if (UseGems && !Wallet.Holds(CollectableType.Gem, Packs.GetReplaceGemPrice()))
            ShopHandler.Warn(ReplaceButton.Node, "key_not_enough_gem");
        else if (_cardIcons.Exists(icon => icon.Card.IsNewCard))
            CommonLastChancePopup.Open(
                "card_pack_replace",
                this,
                "key_card_pack_replace_title",
                "key_card_pack_replace_desc",
                "key_card_pack_button_replace"
            );
        else
            GiveUp();
    }

    /// <summary>The cards on the table go, and others come.</summary>
    public override void GiveUp()
    {
        // The album may have ended under the question, and the pack gone with it.
        if (!this.IsAlive() || !Handler.IsActive || _popupState != PopupState.Claim || Packs.LeftSlotCount == 0)
            return;
        if (!UseGems)
        {
            // Returns without replacing; the cards change only when the ad calls ReplaceForAd.
            AdController.Watch(ReplaceButton.Node, ReplaceTrigger, ReplaceForAd);
            return;
        }
        // If the gems cannot be spent, the cards stay as they are.
        if (Wallet.Spend(CollectableType.Gem, Packs.GetReplaceGemPrice(), ReplaceTrigger))
            Replace();
    }

    public void OnEvent(CardCollectionEvent.CardPackRewardReplaceReset e)
    {
        if (_popupState == PopupState.Claim)
            ShowReplaceButton();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        // The clock is active only when no slots are left, so there is nothing to count down
        // otherwise.
        if (ReplaceClock.Node.Active && Handler != null)
            ReplaceClock.SetCountdownOnly2TimeScope(Math.Max(0, Packs.ReplaceResetRemainingTime));
    }

    private void ShowButtons()
    {
        TapToText.Text = Handler.Text("key_card_pack_tap_to_collect");
        // When replacing is on offer, the tap hint fades out and the collect button takes its
        // place.
        TapToText.Fade(Packs.UseReplace ? 0 : 1, 0.2f);
        if (!Packs.UseReplace)
            return;
        foreach (var button in new[] { CollectButton.Node, ReplaceButton.Node, ReplaceSlotText.Node, ReplaceClock.Node })
        {
            button.SetActive(true);
            AnimationLoop.Named("PopIn").StartAnim(button);
        }
        ShowReplaceButton();
    }

    private void ShowReplaceButton()
    {
        // The slot text and the clock exclude each other: with 2 slots left the text shows 2, and
        // with 0 the button is disabled and the clock counts to the reset.
        int left = Packs.LeftSlotCount;
        ReplaceButton.Interactable = left > 0;
        ReplaceGemMark.SetActive(UseGems);
        ReplaceAdMark.SetActive(!UseGems);
        ReplaceGemText.Text = $"{Packs.GetReplaceGemPrice()}";
        ReplaceGemText.Node.SetActive(UseGems);
        ReplaceSlotText.Text = Handler.Text("key_card_pack_slot", left);
        ReplaceSlotText.Node.SetActive(left > 0);
        ReplaceClock.Node.SetActive(left == 0);
    }

    /// <summary>The album may have ended during the clip, and the pack gone with it.</summary>
    private void ReplaceForAd()
    {
        // The state check also prevents a replacement while cards are being turned.
        if (this.IsAlive() && Handler.IsActive && _popupState == PopupState.Claim)
            Replace();
    }

    private void Replace()
    {
        // Must come first, since the button and the turning read the slots, price and cards from
        // the pack.
        Packs.RewardReplaceCompleted();
        ShowReplaceButton();
        TurnCards().Forget();
    }

    private async Task TurnCards()
    {
        // Blocks input until the method ends, even if it ends with an exception.
        using var hold = ScreenInput.Hold();
        // Makes OnReplaceClicked, GiveUp and ReplaceForAd refuse while the cards turn.
        _popupState = PopupState.Opening;
        SoundRaiser.Raise(SoundController.Sounds.CardCollectionCardPackTurn);
        // The cards turn together, and the wait lasts until the slowest shows its back, so no old
        // face is visible when the new ones come.
        await Task.WhenAll(_cardIcons.Select(icon => icon.Turn(() => icon.ShowBack())));
        await Async.Delay(0.15f, Life);
        SoundRaiser.Raise(SoundController.Sounds.CardCollectionCardReplaceShine);
        // Pairs icons and new cards by position; an icon without a matching card would stay face
        // down.
        await Task.WhenAll(_cardIcons.Zip(Packs.RewardCardViewList, (icon, card) => icon.Turn(() => icon.Show(Handler, card))));
        _cardIcons.ForEach(icon => Effects.Play("CollectSparks", icon.Node.WorldPosition, CardsSpawnRect));
        StampNewCards();
        // Set last, so the cards can be replaced again only when the new ones are visible and
        // stamped.
        _popupState = PopupState.Claim;
    }
}
