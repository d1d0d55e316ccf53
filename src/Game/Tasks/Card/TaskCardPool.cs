namespace RibbonRoom;

public class TaskCardPool : Component
{
    private readonly List<TaskCardController> _unusedCards = [];

    public CustomerFigureData CustomerFigureData { get; } = Assets.ReadJson<CustomerFigureData>("tasks/customers.json");

    public void AddNewCard(TaskCardController card, int characterIndex, string characterArtName)
    {
        card.SetCharacter(characterIndex, characterArtName);
        ReturnCardToPool(card, resetState: false);
    }

    public void ReturnCardToPool(TaskCardController card, bool resetState)
    {
        if (resetState)
            card.ResetCardState();
        card.ResetCardView();
        card.Node.SetActive(false);
        if (!_unusedCards.Contains(card))
            _unusedCards.Add(card);
    }

    /// <summary>
    /// Takes the card of the customer who belongs to the task number. If that customer is already on the strip, takes the card that was
    /// unused for the longest time.
    /// </summary>
    public TaskCardController? TakeCardForTask(int taskNo, ICollection<string?> charactersToAvoid)
    {
        var mapping = CustomerFigureData.BoardTaskAnimationIndexMapping;
        int wantedCharacterIndex = mapping.GetValueOrDefault((taskNo - 1) % mapping.Count + 1);
        // Prefers a card whose figure is not used by a special or timed task, because the same figure should not appear twice on the strip.
        var bestCard = _unusedCards.MinBy(card =>
            (
                HasReservedFigure: charactersToAvoid.Contains(card.CharacterFigure.Art),
                IsOtherCharacter: card.CharacterIndex != wantedCharacterIndex
            )
        );
        if (bestCard == null)
            return null;
        _unusedCards.Remove(bestCard);
        bestCard.Node.SetActive(true);
        return bestCard;
    }
}

/// <summary>Maps customers to their figures, and task numbers to customers. Task numbers start at 1.</summary>
public class CustomerFigureData
{
    [ContentReference(ContentReferenceKind.Picture)]
    public Dictionary<int, string> BoardTaskAnimations = [];
    public Dictionary<int, int> BoardTaskAnimationIndexMapping = [];
}
