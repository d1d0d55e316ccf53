namespace RibbonRoom;

/// <summary>The customers who are not on the strip, each with a card.</summary>
public class TaskCardPool : Component
{
    private readonly List<TaskCardController> _unusedCards = [];

    public BoardTaskUIData CustomerData { get; } = Assets.ReadJson<BoardTaskUIData>("tasks/customers.json");

    public void AddNewCard(TaskCardController card, int characterIndex, string figure)
    {
        card.SetCharacter(characterIndex, figure);
        ReturnCardToPool(card, resetData: false);
    }

    public void ReturnCardToPool(TaskCardController card, bool resetData)
    {
        if (resetData)
            card.ResetState();
        card.ResetView();
        card.Node.SetActive(false);
        if (!_unusedCards.Contains(card))
            _unusedCards.Add(card);
    }

    /// <summary>Takes the customer who belongs to the task number, or the one who has waited longest if that customer is busy.</summary>
    public TaskCardController? TakeCard(int taskNo, ICollection<string?> reservedFigures)
    {
        var mapping = CustomerData.BoardTaskAnimationIndexMapping;
        int wantedCharacterIndex = mapping.GetValueOrDefault((taskNo - 1) % mapping.Count + 1);
        // Special and timed tasks use the figures of ordinary customers. The same figure should not appear twice on the strip.
        var bestCard = _unusedCards.MinBy(card =>
            (
                HasReservedFigure: reservedFigures.Contains(card.CharacterFigure.Art),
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

/// <summary>The customers' figures by character index, and the character index for each task number, starting at 1.</summary>
public class BoardTaskUIData
{
    [ContentReference(ContentReferenceKind.Picture)]
    public Dictionary<int, string> BoardTaskAnimations = [];
    public Dictionary<int, int> BoardTaskAnimationIndexMapping = [];
}
