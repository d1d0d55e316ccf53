namespace RibbonRoom;

/// <summary>The customers who wait behind the scenes, each with a card of their own.</summary>
public class BoardTaskPoolController : Component
{
    private readonly List<BoardTaskItemController> _idleCards = [];

    public BoardTaskUIData BoardTaskUIData { get; } = Assets.Json<BoardTaskUIData>("tasks/customers.json");

    public void InitializePoolItem(BoardTaskItemController item, int charIndex, string figure)
    {
        item.InitChar(charIndex, figure);
        AddToPoolItems(item, resetData: false);
    }

    public void AddToPoolItems(BoardTaskItemController item, bool resetData)
    {
        if (resetData)
            item.ResetData();
        item.ResetUI();
        item.Node.SetActive(false);
        if (!_idleCards.Contains(item))
            _idleCards.Add(item);
    }

    /// <summary>The customer who belongs to the task's number or, when that one is busy, the one who has waited longest.</summary>
    public BoardTaskItemController? GetBoardTaskItemControllerFromPool(int boardTaskNo, ICollection<string?> reservedFigures)
    {
        var mapping = BoardTaskUIData.BoardTaskAnimationIndexMapping;
        int wanted = mapping.GetValueOrDefault((boardTaskNo - 1) % mapping.Count + 1);
        // Story and timed tasks borrow faces, and nobody should stand beside themselves.
        var taken = _idleCards.MinBy(card => (reservedFigures.Contains(card.CharAnimGraphic.Art), card.ActiveCharAnimationIndex != wanted));
        if (taken == null)
            return null;
        _idleCards.Remove(taken);
        taken.Node.SetActive(true);
        return taken;
    }
}

/// <summary>The customers: their figures by index, and whose turn it is for the task numbers from 1 on.</summary>
public class BoardTaskUIData
{
    [ContentReference(ContentReferenceKind.Picture)]
    public Dictionary<int, string> BoardTaskAnimations = [];
    public Dictionary<int, int> BoardTaskAnimationIndexMapping = [];
}
