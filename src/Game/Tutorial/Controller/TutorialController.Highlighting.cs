namespace RibbonRoom;

// What the open step is about stands above the dim, and only what stands there can be touched.
public sealed partial class TutorialController
{
    /// <summary>Below the raised items, one of which may lie right above the speaker.</summary>
    private const int DialogueOrder = 15;
    private const float DialogueHeight = 210;

    private readonly List<(Node Node, SortingData? Own)> _defaultSortingData = [];
    private readonly List<(BoardPosition Position, SortingData Cell)> _raisedPositions = [];

    /// <summary>Whether the open step keeps this board item above its dim.</summary>
    public bool IsRaised(ItemController item) => _raisedPositions.Exists(raised => raised.Position.Index == item.Entity.BoardIndex);

    /// <summary>Raises cells with whatever lies on them, and other objects with all their parts.</summary>
    public void SetSortingLayersForward(IEnumerable<BoardPosition> boardPositions, params IEnumerable<Node> otherObjects)
    {
        foreach (var position in boardPositions)
        {
            if (_raisedPositions.Exists(raised => raised.Position == position))
                continue;
            _raisedPositions.Add((position, position.Cell.SortingData));
            position.Cell.SetTutorialSortingData(position.Cell.GetTutorialSortingData());
            position.Item?.SetTutorialSortingForward();
            Guide.KeepClear(position.Cell.Node);
            if (position.Item?.GetDialogueObject() is not { } dialogue)
                continue;
            Raise(dialogue, DialogueOrder);
            Guide.KeepClear(position.Cell.Node, above: DialogueHeight);
        }
        foreach (var node in otherObjects)
        {
            // Parts on a layer of their own would stay behind; they keep their order among themselves.
            var parts = node.GetAllInChildren<Sorting>().Where(part => part is { Enabled: true, Layer: not null } && part.Node != node);
            foreach (var part in parts.OrderBy(part => part.Order).ToList())
                Raise(part.Node, SortingLayerManager.TutorialDefaultSortingOrder + 1);
            Raise(node, SortingLayerManager.TutorialDefaultSortingOrder);
            Guide.KeepClear(node);
        }
    }

    public void ResetSortingLayers()
    {
        foreach (var (node, own) in _defaultSortingData)
        {
            // Whatever has been sorted by its owner since stays where that put it.
            if (!node.IsAlive() || node.Get<Sorting>() is not { Layer: SortingLayerManager.Default } sorting)
                continue;
            if (own == null)
                sorting.Enabled = false;
            else
                sorting.Set(own.Layer, own.Order);
        }
        _defaultSortingData.Clear();
        _raisedPositions.ForEach(raised => raised.Position.Cell.SetTutorialSortingData(raised.Cell));
        _raisedPositions.Clear();
        Guide.ForgetClearAreas();
        foreach (var item in BoardController.Items)
            if (item.SortingData.Layer == SortingLayerManager.Default && !item.ItemRuntimeData.IsFlyingToTask)
                item.ArrangeSorting(item.ItemRuntimeData.SpawnAnimating);
    }

    private bool IsRaisedAlone(Button button)
    {
        var around = _defaultSortingData.FindAll(raised => button.Node.IsWithin(raised.Node));
        return around.Count > 0 && around.TrueForAll(raised => raised.Node.GetAllInChildren<Button>(activeOnly: true).Count == 1);
    }

    private void Raise(Node node, int order)
    {
        if (_defaultSortingData.Exists(saved => saved.Node == node))
            return;
        _defaultSortingData.Add((node, node.Get<Sorting>() is { Enabled: true } own ? new SortingData(own.Layer!, own.Order) : null));
        SortingLayerManager.SetObjectSortingData(node, SortingLayerManager.Default, order);
    }
}
