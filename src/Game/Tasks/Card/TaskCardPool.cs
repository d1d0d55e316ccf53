namespace RibbonRoom;

/// <summary>The customers who wait behind the scenes, each with a card of their own.</summary>
public class TaskCardPool : Component
{
    private readonly List<TaskCardController> _unusedCards = [];

    public BoardTaskUIData CustomerData { get; } = Assets.ReadJson<BoardTaskUIData>("tasks/customers.json");

    public void AddNewCard(TaskCardController card, int characterIndex, string figure)
    {
        card.SetCharacter(characterIndex, figure);
        ReturnCard(card, resetData: false);
    }

    public void ReturnCard(TaskCardController card, bool resetData)
    {
        if (resetData)
            card.ResetState();
        card.ResetView();
        card.Node.SetActive(false);
        if (!_unusedCards.Contains(card))
            _unusedCards.Add(card);
    }

    /// <summary>The customer who belongs to the task's number or, when that one is busy, the one who has waited longest.</summary>
    public TaskCardController? TakeCard(int taskNo, ICollection<string?> reservedFigures)
    {
        var mapping = CustomerData.BoardTaskAnimationIndexMapping;
        int wantedCharacterIndex = mapping.GetValueOrDefault((taskNo - 1) % mapping.Count + 1);
        // Story and timed tasks borrow faces, and nobody should stand beside themselves.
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

/// <summary>The customers: their figures by index, and whose turn it is for the task numbers from 1 on.</summary>
public class BoardTaskUIData
{
    [ContentReference(ContentReferenceKind.Picture)]
    public Dictionary<int, string> BoardTaskAnimations = [];
    public Dictionary<int, int> BoardTaskAnimationIndexMapping = [];
}
