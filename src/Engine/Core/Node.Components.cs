namespace Engine;

public sealed partial class Node
{
    private readonly List<Component> _components = [];

    public IReadOnlyList<Component> Components => _components;

    /// <summary>Adds a component; its creation hook runs inside the call, after <paramref name="initialize"/>.</summary>
    public T AddComponent<T>(Action<T>? initialize = null)
        where T : Component, new()
    {
        var component = new T();
        AttachComponent(component);
        initialize?.Invoke(component);
        component.Create();
        component.UpdateRunningState();
        return component;
    }

    /// <summary>The first component of a class or interface.</summary>
    public T? GetComponent<T>()
        where T : class
    {
        foreach (var component in _components)
            if (component is T match)
                return match;
        return null;
    }

    public T GetOrAddComponent<T>()
        where T : Component, new() => GetComponent<T>() ?? AddComponent<T>();

    /// <summary>Looks here first, then below, also in inactive children.</summary>
    public T? GetComponentInChildren<T>()
        where T : class
    {
        if (GetComponent<T>() is { } own)
            return own;
        foreach (var child in _children)
            if (child.GetComponentInChildren<T>() is { } found)
                return found;
        return null;
    }

    public List<T> GetComponentsInChildren<T>(bool activeOnly = false)
        where T : class =>
        [.. GetSelfAndDescendants().Where(node => node.IsActiveInTree || !activeOnly).SelectMany(node => node._components).OfType<T>()];

    /// <summary>Looks here first, then upwards.</summary>
    public T? GetComponentInParents<T>()
        where T : class => GetComponent<T>() ?? Parent?.GetComponentInParents<T>();

    internal void AttachComponent(Component component)
    {
        ObjectDisposedException.ThrowIf(IsDestroyed, this);
        component.Node = this;
        _components.Add(component);
    }

    internal void DetachComponent(Component component) => _components.Remove(component);
}
