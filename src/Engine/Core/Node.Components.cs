namespace Engine;

public sealed partial class Node
{
    private readonly List<Component> _components = [];

    public IReadOnlyList<Component> Components => _components;

    /// <summary>
    /// Adds a component. <paramref name="initialize"/> runs first, then the component's OnCreate, both before this method returns.
    /// </summary>
    public T AddComponent<T>(Action<T>? initialize = null)
        where T : Component, new()
    {
        var component = new T();
        AttachComponent(component);
        initialize?.Invoke(component);
        component.RegisterAndCallOnCreate();
        component.UpdateIsActiveAndEnabled();
        return component;
    }

    /// <summary>Returns the first component of a class or interface, or null.</summary>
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

    /// <summary>Searches this node first, then its descendants, including inactive ones.</summary>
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

    /// <summary>Searches this node first, then its ancestors.</summary>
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
