namespace RibbonRoom;

// Raises the items and buttons of the active step above the dim background. The player can only touch what is raised.
public sealed partial class TutorialController
{
    /// <summary>Lower than the raised items, so that an item's dialogue does not cover the item right above it.</summary>
    private const int DialogueSortingOrder = 15;
    private const float DialogueHeight = 210;

    private readonly List<(Node Node, SortingData? Own)> _originalSortingOfRaisedNodes = [];
    private readonly List<(BoardPosition Position, SortingData Cell)> _raisedBoardPositions = [];

    /// <summary>True if the active step shows this board item above the dim background.</summary>
    public bool IsItemAboveDimBackground(ItemController item) =>
        _raisedBoardPositions.Exists(raised => raised.Position.Coordinate == item.Entity.BoardIndex);

    /// <summary>Raises cells with their items, and other nodes with all their parts.</summary>
    public void RaiseAboveDimBackground(IEnumerable<BoardPosition> boardPositions, params IEnumerable<Node> otherNodes)
    {
        foreach (var position in boardPositions)
            RaiseBoardPosition(position);
        foreach (var node in otherNodes)
            RaiseNodeWithParts(node);
    }

    public void LowerRaisedObjects()
    {
        foreach (var (node, originalSorting) in _originalSortingOfRaisedNodes)
            if (node.IsAlive())
                RestoreSorting(node, originalSorting);
        _originalSortingOfRaisedNodes.Clear();
        foreach (var (position, cellSorting) in _raisedBoardPositions)
            position.Cell.SetTutorialSortingData(cellSorting);
        _raisedBoardPositions.Clear();
        Guide.ClearUncoveredAreas();
        foreach (var item in BoardController.Items)
            if (item.SortingData.LayerName == SortingLayerManager.Default && !item.ItemRuntimeData.IsFlyingToTask)
                item.UpdateSorting(item.ItemRuntimeData.IsFlyingToCell);
    }

    private bool IsOnlyButtonInRaisedNodes(Button button)
    {
        var raisedParents = _originalSortingOfRaisedNodes.FindAll(raised => button.Node.IsSelfOrDescendantOf(raised.Node));
        return raisedParents.Count > 0
            && raisedParents.TrueForAll(raised => raised.Node.GetComponentsInChildren<Button>(activeOnly: true).Count == 1);
    }

    private void RaiseBoardPosition(BoardPosition position)
    {
        if (_raisedBoardPositions.Exists(raised => raised.Position == position))
            return;
        _raisedBoardPositions.Add((position, position.Cell.SortingData));
        position.Cell.SetTutorialSortingData(position.Cell.GetTutorialSortingData());
        position.Item?.RaiseAboveTutorialDim();
        Guide.KeepNodeUncovered(position.Cell.Node);
        var dialogue = position.Item?.FindDialogueNode();
        if (dialogue == null)
            return;
        RaiseNode(dialogue, DialogueSortingOrder);
        Guide.KeepNodeUncovered(position.Cell.Node, extraHeightAbove: DialogueHeight);
    }

    private void RaiseNodeWithParts(Node node)
    {
        // Parts with a sorting layer of their own must be raised separately. They keep their order among themselves.
        var partsWithOwnLayer = node.GetComponentsInChildren<Sorting>()
            .Where(part => part is { Enabled: true, Layer: not null } && part.Node != node)
            .OrderBy(part => part.Order)
            .ToList();
        foreach (var part in partsWithOwnLayer)
            RaiseNode(part.Node, SortingLayerManager.TutorialDefaultSortingOrder + 1);
        RaiseNode(node, SortingLayerManager.TutorialDefaultSortingOrder);
        Guide.KeepNodeUncovered(node);
    }

    private void RaiseNode(Node node, int order)
    {
        if (_originalSortingOfRaisedNodes.Exists(raised => raised.Node == node))
            return;
        var sorting = node.GetComponent<Sorting>();
        var originalSorting = sorting is { Enabled: true } ? new SortingData(sorting.Layer!, sorting.Order) : null;
        _originalSortingOfRaisedNodes.Add((node, originalSorting));
        SortingLayerManager.SetSortingData(node, SortingLayerManager.Default, order);
    }

    private static void RestoreSorting(Node node, SortingData? originalSorting)
    {
        var sorting = node.GetComponent<Sorting>();
        // If another component has changed the layer after the node was raised, the new layer stays.
        if (sorting is not { Layer: SortingLayerManager.Default })
            return;
        if (originalSorting == null)
            sorting.Enabled = false;
        else
            sorting.SetLayerAndOrder(originalSorting.LayerName, originalSorting.SortingOrder);
    }
}
