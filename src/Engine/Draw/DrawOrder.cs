/*
 * Flattens a node tree into a list sorted for drawing or for pointer hits. Each collection empties
 * the shared lists, walks the tree depth first while handing alpha, sorting and clip state down to
 * the children, then sorts what it found. Clip areas are kept in a second list whose entries point
 * to their enclosing area, so a sorted node needs just one index. The next collection or Clear
 * invalidates the returned span and these indexes.
 */
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The nodes of a tree, sorted from back to front. Drawing and the pointer use the same order.</summary>
internal sealed class DrawOrder
{
    private readonly List<SortedNode> _sortedNodes = [];
    private readonly List<(Clip Clip, int Outer)> _clipAreas = [];
    private bool _isForHitTest;
    private int _sortingGroupCount;

    /// <summary>
    /// The root is collected without checking IsActiveInTree; that check applies to descendants.
    /// </summary>
    public ReadOnlySpan<SortedNode> CollectSortedNodes(Node root, bool forHitTest)
    {
        _isForHitTest = forHitTest;
        _sortingGroupCount = 0;
        Clear();
        CollectNodeAndDescendants(
            root,
            new SortedNode
            {
                Alpha = 1,
                ClipAreaIndex = -1,
                IsInteractable = true,
            }
        );
        // The span views the list's own storage, so sorting it reorders the list without a copy.
        var entries = CollectionsMarshal.AsSpan(_sortedNodes);
        entries.Sort();
        return entries;
    }

    /// <summary>Removes all references to nodes, which would keep a destroyed scene in memory.</summary>
    public void Clear()
    {
        _sortedNodes.Clear();
        _clipAreas.Clear();
    }

    /// <summary>The number of clip areas. Their indexes start at 0, and an outer area has a lower index than the areas inside it.</summary>
    public int ClipAreaCount => _clipAreas.Count;

    /// <summary>
    /// Following Outer until it is -1 visits all enclosing clips.
    /// </summary>
    public (Clip Clip, int Outer) GetClipAreaAndOuterIndex(int clipAreaIndex) => _clipAreas[clipAreaIndex];

    /// <summary>
    /// The state is a struct passed by value, so changes made here reach descendants but not
    /// siblings.
    /// </summary>
    private void CollectNodeAndDescendants(Node node, SortedNode inheritedState)
    {
        var components = node.Components;
        var blocksPointer = node.BlocksPointer;
        Clip? clip = null;
        for (var i = 0; i < components.Count; i++)
        {
            if (!components[i].IsActiveAndEnabled)
                continue;
            switch (components[i])
            {
                case Group group:
                    // Returning drops the whole subtree. Hit tests ignore alpha, so a fully faded
                    // group can still block the pointer.
                    var isSkipped = _isForHitTest ? !group.BlocksPointer : group.Alpha <= 0;
                    if (isSkipped)
                        return;
                    inheritedState.Alpha *= group.Alpha;
                    inheritedState.IsInteractable &= group.Interactable;
                    break;
                // Without a layer, the order adds up with that of ancestors in the same sorting
                // group.
                case Sorting { Layer: null } shift:
                    inheritedState.OrderInSortingGroup += shift.Order;
                    break;
                case Sorting sorting:
                    // Groups are numbered in tree order, so at equal layer and order a later group
                    // lies entirely in front of an earlier one.
                    _sortingGroupCount++;
                    inheritedState.Layer = sorting.Layer.Value;
                    inheritedState.OrderInLayer = sorting.Order;
                    inheritedState.SortingGroupIndex = _sortingGroupCount;
                    inheritedState.OrderInSortingGroup = 0;
                    // Frees this subtree from the clips of its ancestors.
                    inheritedState.ClipAreaIndex = -1;
                    break;
                case Clip own:
                    clip = own;
                    break;
                case IPointerTarget:
                    blocksPointer = true;
                    break;
            }
        }
        // Added after the loop, so a clip on this node survives the reset above, whatever the
        // component order.
        if (clip is not null)
        {
            _clipAreas.Add((clip, inheritedState.ClipAreaIndex));
            inheritedState.ClipAreaIndex = _clipAreas.Count - 1;
        }

        inheritedState.Node = node;
        if (_isForHitTest)
        {
            if (blocksPointer)
                AddNode(inheritedState);
        }
        else
        {
            for (var i = 0; i < components.Count; i++)
                if (components[i] is Visual { IsActiveAndEnabled: true, Alpha: > 0 } visual)
                    AddNode(inheritedState with { Visual = visual });
        }

        var children = node.Children;
        for (var i = 0; i < children.Count; i++)
            if (children[i].IsActiveInTree)
                CollectNodeAndDescendants(children[i], inheritedState);
    }

    /// <summary>
    /// The count before adding is a unique index, which settles ties because the sort is not
    /// stable.
    /// </summary>
    private void AddNode(SortedNode sortedNode) => _sortedNodes.Add(sortedNode with { IndexInTree = _sortedNodes.Count });

    internal struct SortedNode : IComparable<SortedNode>
    {
        public Node Node;
        public Visual? Visual;
        public SortingLayer Layer;
        public int OrderInLayer,
            SortingGroupIndex,
            OrderInSortingGroup,
            IndexInTree,
            ClipAreaIndex;
        public float Alpha;
        public bool IsInteractable;

        /// <summary>
        /// Within one group, nodes with orders 0, 1, 0 and tree indexes 0, 1, 2 end up as 0, 2, 1.
        /// </summary>
        public readonly int CompareTo(SortedNode other) =>
            Layer != other.Layer ? Layer - other.Layer
            : OrderInLayer != other.OrderInLayer ? OrderInLayer.CompareTo(other.OrderInLayer)
            : SortingGroupIndex != other.SortingGroupIndex ? SortingGroupIndex - other.SortingGroupIndex
            : OrderInSortingGroup != other.OrderInSortingGroup ? OrderInSortingGroup - other.OrderInSortingGroup
            : IndexInTree - other.IndexInTree;
    }
}
