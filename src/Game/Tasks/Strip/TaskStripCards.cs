namespace RibbonRoom;

/// <summary>The task cards of the strip: takes them from the pool, and lets the others move into the place of a customer who leaves.</summary>
public sealed class TaskStripCards(
    TaskStripEntryFactory factory,
    TaskStripRow row,
    TaskCardPool pool,
    Node rowNode,
    CancellationToken stripDestroyed
)
{
    private readonly List<TaskCardController> _cardsFadingOut = [];

    public bool IsPoolFilled { get; private set; }

    /// <summary>True from the tap on a done button until the completed card has left the strip.</summary>
    public bool IsCustomerLeaving => _cardsFadingOut.Count > 0 || row.IsAnyCustomerServed;

    /// <summary>Creates one card for each customer.</summary>
    /// <param name="isSpreadOverFrames">True to create only one card per frame, so that no frame takes too long.</param>
    public async Task FillPool(bool isSpreadOverFrames)
    {
        if (IsPoolFilled)
            return;
        foreach (var (charIndex, figure) in pool.CustomerFigureData.BoardTaskAnimations)
        {
            var card = factory.Create<TaskCardController>("TaskCard", TaskStripEntryType.DefaultTask, pool.Node);
            pool.AddNewCard(card, charIndex, figure);
            if (isSpreadOverFrames)
                await Async.WaitForNextFrame(stripDestroyed);
        }
        IsPoolFilled = true;
    }

    /// <summary>Returns a hidden card, or null if all cards are in use.</summary>
    public TaskCardController? TakeFromPool(int taskNo, List<CustomerTask> openTasks, ICollection<string?> figuresToAvoid)
    {
        var card = pool.TakeCardForTask(taskNo, openTasks, figuresToAvoid);
        card?.Node.SetParent(rowNode, keepWorldTransform: false);
        card?.SetCardVisible(false);
        return card;
    }

    /// <summary>Removes a card from the strip. A card from the pool returns to it; others are destroyed.</summary>
    public void Remove(TaskCardController card)
    {
        row.Remove(card);
        _cardsFadingOut.Remove(card);
        if (card.EntryType != TaskStripEntryType.DefaultTask)
        {
            card.Node.Destroy();
            return;
        }
        card.Node.SetParent(pool.Node, keepWorldTransform: false);
        pool.ReturnCardToPool(card, resetState: true);
    }

    /// <summary>Moves the other cards into the gap that a completed card leaves.</summary>
    public async Task CloseGapOfCompletedCard(TaskCardController completedCard)
    {
        if (_cardsFadingOut.Contains(completedCard))
            Remove(completedCard);
        var cards = row.TaskCards;
        if (!cards.Contains(completedCard))
            return;
        completedCard.SetCardVisible(false);
        bool mustOtherCardsMove = completedCard != cards[^1];
        if (mustOtherCardsMove)
        {
            // The completed card stays at the end of the strip until the other cards have moved. Otherwise the strip would jump if it is
            // scrolled to the right end.
            float slideSeconds = MoveCompletedCardToEndAndGetSlideSeconds(completedCard, cards);
            await Async.Delay(slideSeconds, stripDestroyed);
        }
        Remove(completedCard);
        row.UpdatePlaces();
    }

    /// <summary>Lets a served customer disappear quickly, so that the next one can come to the same place at once.</summary>
    public void MakeRoomForNextCustomer(TaskCardController? servedCard)
    {
        row.MoveEntriesSmoothly(() =>
        {
            if (servedCard is { IsCompleted: true } && row.Remove(servedCard))
            {
                // The card stays where it is, outside the row, because the rewards will still fly from there.
                _cardsFadingOut.Add(servedCard);
                servedCard.Node.SetParent(rowNode.Parent!, keepWorldTransform: true);
                servedCard.FadeOut();
            }
            row.PlaceEntries();
        });
    }

    /// <returns>The seconds until the other cards have moved into the gap.</returns>
    private float MoveCompletedCardToEndAndGetSlideSeconds(TaskCardController card, List<TaskCardController> allCards)
    {
        row.Remove(card);
        card.SortOrderWithinType = allCards.Max(other => other.SortOrderWithinType);
        var slide = AnimationPreset.GetByName("TaskSlide");
        row.Add(card, slide);
        return slide.AnimationItems["slide"].Duration;
    }
}
