using System.Diagnostics.CodeAnalysis;

namespace Engine;

/// <summary>An element of the scene tree. It has children, a rectangle, and components that draw or act.</summary>
public sealed partial class Node
{
    private readonly List<Node> _children = [];
    private CancellationTokenSource? _destroyTokenSource;
    private bool _isActive = true;

    /// <param name="name">The name that is used in paths.</param>
    /// <param name="parent">Null adds the node at the top of the scene.</param>
    public Node(string name = "Node", Node? parent = null)
    {
        Name = name;
        Parent = parent ?? Root;
        Parent?._children.Add(this);
        IsActiveInTree = Parent?.IsActiveInTree ?? true;
        AliveNodeCount++;
    }

    /// <summary>The root of all nodes, which is never destroyed.</summary>
    public static Node Root { get; } = new("Root");

    public static int AliveNodeCount { get; private set; }

    public string Name { get; set; }
    public string Tag { get; set; } = "";
    public Node? Parent { get; private set; }
    public IReadOnlyList<Node> Children => _children;
    public int ChildCount => _children.Count;
    public bool IsDestroyed { get; private set; }
    public bool IsActiveInTree { get; private set; }

    /// <summary>True if this node remains when another scene is loaded.</summary>
    public bool SurvivesSceneChange { get; set; }

    public bool Active
    {
        get => _isActive;
        set => SetActive(value);
    }

    /// <summary>Canceled when the node is destroyed.</summary>
    public CancellationToken DestroyToken =>
        IsDestroyed ? new CancellationToken(true) : (_destroyTokenSource ??= new CancellationTokenSource()).Token;

    public string Path => Parent is null || Parent == Root ? Name : $"{Parent.Path}/{Name}";

    /// <summary>
    /// The position among the parent's children. Later children are drawn in front of earlier ones. A value that is too low or too high
    /// moves the node to the first or last position.
    /// </summary>
    public int SiblingIndex
    {
        get => Parent?._children.IndexOf(this) ?? 0;
        set
        {
            if (Parent is null)
                return;
            Parent._children.Remove(this);
            Parent._children.Insert(Math.Clamp(value, 0, Parent._children.Count), this);
        }
    }

    public void MoveToFront() => SiblingIndex = int.MaxValue;

    public void MoveToBack() => SiblingIndex = 0;

    public void SetActive(bool active)
    {
        if (_isActive == active || IsDestroyed)
            return;
        _isActive = active;
        UpdateIsActiveInTree();
    }

    /// <summary>
    /// Makes this node the last child of <paramref name="parent"/>, and keeps either its position on the screen or its local values.
    /// </summary>
    public void SetParent(Node? parent, bool keepWorldTransform = true)
    {
        parent ??= Root;
        if (IsDestroyed || parent == Parent)
            return;
        ObjectDisposedException.ThrowIf(parent.IsDestroyed, parent);
        if (parent.IsSelfOrDescendantOf(this))
            throw new InvalidOperationException($"{Path} cannot become its own descendant");

        var position = WorldPosition;
        var scale = WorldScale;
        var rotation = WorldRotation;
        var size = Size;
        AddToChildrenOf(parent);
        if (keepWorldTransform)
        {
            Size = size;
            WorldScale = scale;
            WorldRotation = rotation;
            WorldPosition = position;
        }
        UpdateIsActiveInTree();
    }

    private void AddToChildrenOf(Node parent)
    {
        Parent!._children.Remove(this);
        Parent = parent;
        parent._children.Add(this);
        InvalidateTransform();
    }

    public bool IsSelfOrDescendantOf(Node ancestor) => this == ancestor || (Parent?.IsSelfOrDescendantOf(ancestor) ?? false);

    /// <summary>Returns this node and all its descendants, parents before their children.</summary>
    public IEnumerable<Node> GetSelfAndDescendants()
    {
        var open = new Stack<Node>([this]);
        while (open.TryPop(out var node))
        {
            yield return node;
            for (var i = node._children.Count - 1; i >= 0; i--)
                open.Push(node._children[i]);
        }
    }

    /// <summary>Destroys this node and its descendants immediately, and kills their tweens.</summary>
    public void Destroy()
    {
        if (IsDestroyed || this == Root)
            return;
        var nodesToDestroy = GetSelfAndDescendants().Where(node => !node.IsDestroyed).ToArray();
        foreach (var node in nodesToDestroy)
        {
            node.IsDestroyed = true;
            node.IsActiveInTree = false;
        }
        AliveNodeCount -= nodesToDestroy.Length;
        Parent!._children.Remove(this);
        foreach (var node in nodesToDestroy)
        {
            node.DestroyComponentsAndTweens();
        }
    }

    private void DestroyComponentsAndTweens()
    {
        foreach (var component in _components.ToArray())
            component.DestroyComponent();
        _destroyTokenSource?.Cancel();
        if (HasTweens)
            ActiveTweens.KillTweensOwnedBy(this);
    }

    public void DestroyChildren()
    {
        foreach (var child in _children.ToArray())
            child.Destroy();
    }

    public override string ToString() => Path;

    internal bool HasTweens { get; set; }

    // Updates the flags of all descendants before OnEnable or OnDisable of any component runs, so that these methods see the final state.
    private void UpdateIsActiveInTree()
    {
        if (IsActiveInTree == (_isActive && Parent!.IsActiveInTree))
            return;
        var changed = new List<Component>();
        CollectActivatedAndDeactivatedComponents(changed);
        foreach (var component in changed)
            component.UpdateIsActiveAndEnabled();
    }

    private void CollectActivatedAndDeactivatedComponents(List<Component> changedComponents)
    {
        IsActiveInTree = _isActive && Parent!.IsActiveInTree;
        changedComponents.AddRange(_components);
        foreach (var child in _children)
            if (child._isActive)
                child.CollectActivatedAndDeactivatedComponents(changedComponents);
    }
}

/// <summary>Checks whether a node or component exists and has not been destroyed.</summary>
public static class NodeLifetimeExtensions
{
    public static bool IsAlive([NotNullWhen(true)] this Node? node) => node is { IsDestroyed: false };

    public static bool IsAlive([NotNullWhen(true)] this Component? component) => component is { IsDestroyed: false };
}
