namespace RibbonRoom;

// What the open step is about stands above the dim, and only what stands there can be touched.
public sealed partial class TutorialController
{
    /// <summary>Below the raised items, one of which may lie right above the speaker.</summary>
    private const int DialogueSortingOrder = 15;
    private const float DialogueHeight = 210;

    private readonly List<(Node Node, SortingData? Own)> _originalSortingOfRaisedNodes = [];
    private readonly List<(BoardPosition Position, SortingData Cell)> _raisedBoardPositions = [];

    /// <summary>Whether the open step keeps this board item above its dim.</summary>
    public bool IsItemAboveDimBackground(ItemController item) =>
        _raisedBoardPositions.Exists(raised => raised.Position.Coordinate == item.Entity.BoardIndex);

    /// <summary>Raises cells with whatever lies on them, and other objects with all their parts.</summary>
    public void RaiseAboveDimBackground(IEnumerable<BoardPosition> boardPositions, params IEnumerable<Node> otherNodes)
    {
        foreach (var position in boardPositions)
        {
            if (_raisedBoardPositions.Exists(raised => raised.Position == position))
                continue;
            _raisedBoardPositions.Add((position, position.Cell.SortingData));
            position.Cell.SetTutorialSortingData(position.Cell.GetTutorialSortingData());
            position.Item?.RaiseAboveTutorialDim();
            Guide.KeepNodeUncovered(position.Cell.Node);
            if (position.Item?.FindDialogueNode() is not { } dialogue)
                continue;
            RaiseNode(dialogue, DialogueSortingOrder);
            Guide.KeepNodeUncovered(position.Cell.Node, extraHeightAbove: DialogueHeight);
        }
        foreach (var node in otherNodes)
        {
            // Parts on a layer of their own would stay behind; they keep their order among themselves.
            var parts = node.GetComponentsInChildren<Sorting>()
                .Where(part => part is { Enabled: true, Layer: not null } && part.Node != node);
            foreach (var part in parts.OrderBy(part => part.Order).ToList())
                RaiseNode(part.Node, SortingLayerManager.TutorialDefaultSortingOrder + 1);
            RaiseNode(node, SortingLayerManager.TutorialDefaultSortingOrder);
            Guide.KeepNodeUncovered(node);
        }
    }

    public void LowerRaisedObjects()
    {
        foreach (var (node, own) in _originalSortingOfRaisedNodes)
        {
            // Whatever has been sorted by its owner since stays where that put it.
            if (!node.IsAlive() || node.GetComponent<Sorting>() is not { Layer: SortingLayerManager.Default } sorting)
                continue;
            if (own == null)
                sorting.Enabled = false;
            else
                sorting.SetLayerAndOrder(own.LayerName, own.SortingOrder);
        }
        _originalSortingOfRaisedNodes.Clear();
        _raisedBoardPositions.ForEach(raised => raised.Position.Cell.SetTutorialSortingData(raised.Cell));
        _raisedBoardPositions.Clear();
        Guide.ClearUncoveredAreas();
        foreach (var item in BoardController.Items)
            if (item.SortingData.LayerName == SortingLayerManager.Default && !item.ItemRuntimeData.IsFlyingToTask)
                item.UpdateSorting(item.ItemRuntimeData.IsFlyingToCell);
    }

    private bool IsOnlyButtonInRaisedNodes(Button button)
    {
        var around = _originalSortingOfRaisedNodes.FindAll(raised => button.Node.IsSelfOrDescendantOf(raised.Node));
        return around.Count > 0 && around.TrueForAll(raised => raised.Node.GetComponentsInChildren<Button>(activeOnly: true).Count == 1);
    }

    private void RaiseNode(Node node, int order)
    {
        if (_originalSortingOfRaisedNodes.Exists(saved => saved.Node == node))
            return;
        _originalSortingOfRaisedNodes.Add(
            (node, node.GetComponent<Sorting>() is { Enabled: true } own ? new SortingData(own.Layer!, own.Order) : null)
        );
        SortingLayerManager.SetSortingData(node, SortingLayerManager.Default, order);
    }
}
