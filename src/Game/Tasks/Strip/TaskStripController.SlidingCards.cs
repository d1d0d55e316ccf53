namespace RibbonRoom;

// Moves the cards smoothly to their new positions, for example when a completed card leaves a gap.
public partial class TaskStripController
{
    /// <summary>
    /// Returns the card that the player means with a tap on a done button. While cards change places, this is the card that was there
    /// before, and not the card that has just moved under the finger.
    /// </summary>
    public TaskCardController? FindCardMeantByTap(TaskCardController tappedCard)
    {
        var tapPosition = Camera.ScreenToWorld(Pointer.Position);
        var cardBeforeMove = GetTaskCards()
            .Find(card => !card.IsCompleted && card.HasJustMoved && card.WasButtonAtPositionBeforeMove(card.DoneButton, tapPosition));
        return cardBeforeMove ?? (tappedCard.HasJustMoved ? null : tappedCard);
    }

    /// <summary>
    /// Moves the customer whom the player has called to the serving place. A served customer who still stands there disappears quickly.
    /// </summary>
    public void MoveCardsToCalledCustomer(TaskCardController? servedCard) =>
        AnimateLayoutChange(() =>
        {
            if (servedCard is { IsCompleted: true } && _entries.Remove(servedCard))
            {
                // The rewards will still fly from here.
                _cardsFadingOut.Add(servedCard);
                servedCard.Node.SetParent(ScrollView.Node, keepWorldTransform: true);
                servedCard.FadeOut();
            }
            UpdateLayout();
        });

    /// <summary>Moves the other cards into the gap that a completed card leaves.</summary>
    public async Task CloseGapOfCompletedCard(TaskCardController completedCard)
    {
        if (_cardsFadingOut.Contains(completedCard))
            RemoveCard(completedCard);
        var cards = GetTaskCards();
        if (!cards.Contains(completedCard))
            return;
        completedCard.SetCardVisible(false);
        _mainBoardRewardsArea?.UpdateMakeoverIconIfCardsCanMove();
        bool mustOtherCardsMove = completedCard != cards[^1];
        if (mustOtherCardsMove)
        {
            // The completed card stays at the end of the strip until the other cards have moved. Otherwise the strip would jump if it is
            // scrolled to the right end.
            float slideSeconds = MoveCardToEndAndGetSlideSeconds(completedCard, cards);
            await Async.Delay(slideSeconds, DestroyToken);
        }
        RemoveCard(completedCard);
        AnimateLayoutChange(UpdateLayout);
    }

    /// <returns>The seconds until the other cards have moved into the gap.</returns>
    private float MoveCardToEndAndGetSlideSeconds(TaskCardController card, List<TaskCardController> allCards)
    {
        RemoveEntryFromList(card);
        card.SortOrderWithinType = allCards.Max(other => other.SortOrderWithinType);
        var slide = AnimationPreset.GetByName("TaskSlide");
        AddEntry(card, slide);
        return slide.AnimationItems["slide"].Duration;
    }

    // Changes the layout immediately, so that flying items get the right target. The visible parts of the elements then move smoothly to
    // their new positions. During a tutorial step they jump instead, because the step points at them.
    private void AnimateLayoutChange(Action change, TaskStripEntry? newEntry = null, AnimationPreset? slide = null)
    {
        var oldPositions = _entries
            .Where(element => element != newEntry && element.TakesSpaceOnStrip)
            .Select(element => (Element: element, element.Node.WorldPosition))
            .ToList();
        change();
        ServingPlace.KeepCalledCustomerHere();
        bool isSlideRequired = slide != null;
        if (IsTutorialActive() && !isSlideRequired)
            return;
        foreach (var (element, oldWorldPosition) in oldPositions)
            element.SlideFromOldPosition(oldWorldPosition, slide);
    }
}
