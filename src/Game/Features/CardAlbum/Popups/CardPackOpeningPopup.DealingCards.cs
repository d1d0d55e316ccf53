/*
 * Builds a view for each card of the opened pack and animates it in two stages, up into a fan and
 * down to its place. DealCards starts when the pack's clip raises its event. It blocks input,
 * starts the tweens of all cards through DealCard, which does not wait for them, and then waits
 * once for the whole deal. Only then does it show the buttons and enter Claim, the state in which
 * cards can be collected or replaced.
 */
namespace RibbonRoom;

// Deals the cards of an opened pack: they rise out of the pack and land in their places.
public sealed partial class CardPackOpeningPopup
{
    private async Task DealCards()
    {
        using var hold = InputBlocker.Block();
        SoundEffects.Play(SoundController.Sounds.CardCollectionCardPackThrow);
        VisualEffects.Play("Confetti", CardPackFigure.Node.WorldPosition);
        // The layout depends on the number of cards, and placement i belongs to card i.
        var placements = OpenedCardPackLayout.GetCardPlacements(CardPackHandler.CardsInPack.Count);
        foreach (var (i, card) in CardPackHandler.CardsInPack.Index())
        {
            var icon = ViewFactory.Create<AlbumCardView>(nameof(AlbumCardView), CardArea);
            icon.ShowCard(Album, card);
            icon.CardButton.Enabled = false;
            _cardViews.Add(icon);
            DealCard(icon.Node, placements[i]);
        }
        // One delay covers all the cards, since DealCard returns at once. The token ends the wait
        // if the popup is destroyed, so the steps below do not touch a dead popup.
        await Async.Delay(OpenedCardPackLayout.GetDealingSeconds(_cardViews.Count), DestroyToken);
        CardPackFigure.Node.SetActive(false);
        ShowNewBadges();
        ShowCollectAndReplaceButtons();
        _popupState = PopupState.Claim;
    }

    /// <summary>Moves a card up out of the pack and down to its place.</summary>
    private static void DealCard(Node card, CardPlacement placement)
    {
        // Cards of one row move together. Row 0 rises at once, row 2 after twice the pause between
        // rows, and each card begins to land at the moment its rise ends.
        float risingDelay = placement.Row * OpenedCardPackLayout.SecondsBetweenCardRows;
        float landingDelay = risingDelay + OpenedCardPackLayout.CardRisingSeconds;
        var positionInPack = new Vector2(0, -80);
        var positionInFan = GetPositionInFan(placement);
        float scaleInFan = placement.Scale * 0.86f;

        card.AnchoredPosition = positionInPack;
        card.SetScale(0);
        // The tilt stays the same during the rise, as no tween turns the card before it lands.
        card.Rotation = -placement.FlightTiltDegrees;
        card.MoveToAnchoredPosition(positionInFan, OpenedCardPackLayout.CardRisingSeconds).SetEase(Ease.OutCubic).SetDelay(risingDelay);
        card.ScaleTo(scaleInFan, OpenedCardPackLayout.CardRisingSeconds).SetEase(Ease.OutBack).SetDelay(risingDelay);

        // These tweens change the same position and scale as the two above. Their delay keeps the
        // stages apart, so a shorter one would make them compete.
        card.MoveToAnchoredPosition(placement.Position, OpenedCardPackLayout.CardLandingSeconds)
            .SetEase(Ease.InOutCubic)
            .SetDelay(landingDelay);
        card.ScaleTo(placement.Scale, OpenedCardPackLayout.CardLandingSeconds).SetEase(Ease.OutBack).SetDelay(landingDelay);
        card.RotateTo(placement.LandedTiltDegrees, OpenedCardPackLayout.CardLandingSeconds).SetEase(Ease.OutBack).SetDelay(landingDelay);
    }

    /// <summary>
    /// Spreads the cards along an arch by their tilt. A tilt of 0 gives (0, 420), the top; a tilt
    /// of -10 gives x = -160 and y = 420 - 50 = 370, so outer cards hang lower.
    /// </summary>
    private static Vector2 GetPositionInFan(CardPlacement placement)
    {
        const float FanWidthPerDegree = 16,
            FanTopY = 420,
            FanDropPerDegree = 5;
        float height = FanTopY - MathF.Abs(placement.FlightTiltDegrees) * FanDropPerDegree;
        return new(placement.FlightTiltDegrees * FanWidthPerDegree, height);
    }

    private void ShowNewBadges()
    {
        var newCards = _cardViews.FindAll(icon => icon.Card.IsNewCard);
        // The index counts the new cards alone, so the third new card waits 0.2 seconds wherever
        // it lies in the pack.
        foreach (var (index, icon) in newCards.Index())
            icon.ShowNewBadge(0.1f * index);
    }
}
