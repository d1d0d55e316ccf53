namespace RibbonRoom;

// Lets the other cards take the place of a completed card.
public partial class TaskStripController
{
    private readonly List<TaskCardController> _cardsFadingOut = [];

    /// <summary>True from the tap on a done button until the completed card has left the strip.</summary>
    public bool IsCustomerLeaving => _cardsFadingOut.Count > 0 || Row.TaskCards.Exists(static card => card.IsCompleted);

    /// <summary>
    /// Moves the customer whom the player has called to the serving place. A served customer who still stands there disappears quickly.
    /// </summary>
    public void MoveCardsToCalledCustomer(TaskCardController? servedCard)
    {
        Row.MoveEntriesSmoothly(() =>
        {
            if (servedCard is { IsCompleted: true } && Row.Remove(servedCard))
            {
                // The rewards will still fly from here.
                _cardsFadingOut.Add(servedCard);
                servedCard.Node.SetParent(ScrollView.Node, keepWorldTransform: true);
                servedCard.FadeOut();
            }
            _layout.PlaceChildren();
        });
    }

    /// <summary>Moves the other cards into the gap that a completed card leaves.</summary>
    public async Task CloseGapOfCompletedCard(TaskCardController completedCard)
    {
        if (_cardsFadingOut.Contains(completedCard))
            RemoveCard(completedCard);
        var cards = Row.TaskCards;
        if (!cards.Contains(completedCard))
            return;
        completedCard.SetCardVisible(false);
        _mainBoardRewardsArea?.UpdateMakeoverIconIfCardsCanMove();
        bool mustOtherCardsMove = completedCard != cards[^1];
        if (mustOtherCardsMove)
        {
            // The completed card stays at the end of the strip until the other cards have moved. Otherwise the strip would jump if it is
            // scrolled to the right end.
            float slideSeconds = MoveCompletedCardToEndAndGetSlideSeconds(completedCard, cards);
            await Async.Delay(slideSeconds, DestroyToken);
        }
        RemoveCard(completedCard);
        Row.UpdatePlaces();
    }

    /// <returns>The seconds until the other cards have moved into the gap.</returns>
    private float MoveCompletedCardToEndAndGetSlideSeconds(TaskCardController card, List<TaskCardController> allCards)
    {
        Row.Remove(card);
        card.SortOrderWithinType = allCards.Max(other => other.SortOrderWithinType);
        var slide = AnimationPreset.GetByName("TaskSlide");
        Row.Add(card, slide);
        return slide.AnimationItems["slide"].Duration;
    }
}
