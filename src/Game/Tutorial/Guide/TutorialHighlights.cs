namespace RibbonRoom;

/// <summary>Raises the items and buttons of the active step above the dim background. The player can only touch what is raised.</summary>
public sealed class TutorialHighlights(TutorialOverlay overlay)
{
    /// <summary>Lower than the sorting order of the raised items, so that the speech bubble does not cover them.</summary>
    private const int SpeechBubbleSortingOrder = 15;
    private const float SpeechBubbleHeight = 210;

    private readonly List<(Node Node, SortingLayerAndOrder? Own)> _originalSortingLayersOfNodes = [];
    private readonly List<(BoardPosition Position, SortingLayerAndOrder Cell)> _highlightedBoardPositions = [];

    public bool Contains(ItemController item) =>
        _highlightedBoardPositions.Exists(raised => raised.Position.Coordinate == item.Entity.BoardIndex);

    /// <summary>Shows cells with their items, and other nodes with all their parts, above the dim background.</summary>
    public void Add(IEnumerable<BoardPosition> boardPositions, params IEnumerable<Node> otherNodes)
    {
        foreach (var position in boardPositions)
            HighlightBoardPosition(position);
        foreach (var node in otherNodes)
            HighlightNodeAndChildren(node);
    }

    public void RemoveAll()
    {
        foreach (var (node, originalSorting) in _originalSortingLayersOfNodes)
            if (node.IsAlive())
                RestoreSortingLayer(node, originalSorting);
        _originalSortingLayersOfNodes.Clear();
        foreach (var (position, cellSorting) in _highlightedBoardPositions)
            position.Cell.SetTutorialSorting(cellSorting);
        _highlightedBoardPositions.Clear();
        overlay.ResetAreasAvoidedByTextBox();
        RestoreItemSortingLayers();
    }

    private void RestoreItemSortingLayers()
    {
        foreach (var item in CurrentGame.ShownBoard!.Items)
            if (item.Sorting.Current.Layer == SortingLayer.Default && !item.Locks.IsFlyingToTask)
                item.Sorting.Update(moveToFront: item.Locks.IsFlyingToCell);
    }

    /// <summary>
    /// Returns the button under the pointer if it is the only one above the dim background. If there are several such buttons, returns
    /// null, because the player has not chosen one yet.
    /// </summary>
    public Button? FindOnlyButtonUnderPointer()
    {
        overlay.ScreenCoveringButton.Node.Active = false;
        var hit = Pointer.HitTest(Pointer.Position);
        overlay.ScreenCoveringButton.Node.Active = true;
        var button = hit?.GetComponentInParents<Button>();
        if (button == null || !button.Enabled)
            return null;
        return IsOnlyButton(button) ? button : null;
    }

    private bool IsOnlyButton(Button button)
    {
        var raisedParents = _originalSortingLayersOfNodes.FindAll(raised => button.Node.IsSelfOrDescendantOf(raised.Node));
        return raisedParents.Count > 0
            && raisedParents.TrueForAll(raised => raised.Node.GetComponentsInChildren<Button>(activeOnly: true).Count == 1);
    }

    private void HighlightBoardPosition(BoardPosition position)
    {
        if (_highlightedBoardPositions.Exists(raised => raised.Position == position))
            return;
        _highlightedBoardPositions.Add((position, position.Cell.Sorting));
        var sortingAboveOverlay = position.Cell.GetSortingAboveTutorialOverlay();
        position.Cell.SetTutorialSorting(sortingAboveOverlay);
        position.Item?.Sorting.MoveAboveTutorialOverlay();
        overlay.KeepTextBoxAwayFrom(position.Cell.Node);
        var speechBubble = position.Item?.Parts.Find<ItemSpeechBubbleView>()?.Node;
        if (speechBubble != null)
            HighlightSpeechBubbleAboveCell(speechBubble, position.Cell.Node);
    }

    private void HighlightSpeechBubbleAboveCell(Node speechBubble, Node cell)
    {
        HighlightNode(speechBubble, SpeechBubbleSortingOrder);
        overlay.KeepTextBoxAwayFrom(cell, extraHeightAbove: SpeechBubbleHeight);
    }

    private void HighlightNodeAndChildren(Node node)
    {
        // Parts with a sorting layer of their own must be raised separately. They keep their order among themselves.
        var partsWithOwnLayer = node.GetComponentsInChildren<Sorting>()
            .Where(part => part is { Enabled: true, Layer: not null } && part.Node != node)
            .OrderBy(part => part.Order)
            .ToList();
        foreach (var part in partsWithOwnLayer)
            HighlightNode(part.Node, SortingLayerManager.DefaultTutorialSortingOrder + 1);
        HighlightNode(node, SortingLayerManager.DefaultTutorialSortingOrder);
        overlay.KeepTextBoxAwayFrom(node);
    }

    private void HighlightNode(Node node, int sortingOrder)
    {
        if (_originalSortingLayersOfNodes.Exists(raised => raised.Node == node))
            return;
        var sorting = node.GetComponent<Sorting>();
        var originalSorting = sorting is { Enabled: true } ? new SortingLayerAndOrder(sorting.Layer!, sorting.Order) : null;
        _originalSortingLayersOfNodes.Add((node, originalSorting));
        SortingLayerManager.SetLayerAndOrder(node, SortingLayer.Default, sortingOrder);
    }

    private static void RestoreSortingLayer(Node node, SortingLayerAndOrder? originalSorting)
    {
        var sorting = node.GetComponent<Sorting>();
        // If another component has changed the layer after the node was raised, the new layer stays.
        if (sorting is not { Layer: SortingLayer.Default })
            return;
        if (originalSorting == null)
            sorting.Enabled = false;
        else
            sorting.SetLayerAndOrder(originalSorting.Layer, originalSorting.SortingOrder);
    }
}
