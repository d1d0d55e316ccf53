namespace Engine;

public sealed partial class Node
{
    private readonly List<Component> _components = [];

    public IReadOnlyList<Component> Components => _components;

    /// <summary>Adds a component; its creation hook runs inside the call, after <paramref name="prepare"/>.</summary>
    public T Add<T>(Action<T>? prepare = null)
        where T : Component, new()
    {
        var component = new T();
        Attach(component);
        prepare?.Invoke(component);
        component.Create();
        component.Refresh();
        return component;
    }

    /// <summary>The first component of a class or interface.</summary>
    public T? Get<T>()
        where T : class
    {
        foreach (var component in _components)
            if (component is T match)
                return match;
        return null;
    }

    public T GetOrAdd<T>()
        where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>Looks here first, then below, also in inactive children.</summary>
    public T? GetInChildren<T>()
        where T : class
    {
        if (Get<T>() is { } own)
            return own;
        foreach (var child in _children)
            if (child.GetInChildren<T>() is { } found)
                return found;
        return null;
    }

    public List<T> GetAllInChildren<T>(bool activeOnly = false)
        where T : class => [.. Tree().Where(node => node.IsActiveInTree || !activeOnly).SelectMany(node => node._components).OfType<T>()];

    /// <summary>Looks here first, then upwards.</summary>
    public T? GetInParents<T>()
        where T : class => Get<T>() ?? Parent?.GetInParents<T>();

    internal void Attach(Component component)
    {
        ObjectDisposedException.ThrowIf(IsDestroyed, this);
        component.Node = this;
        _components.Add(component);
    }

    internal void Detach(Component component) => _components.Remove(component);
}
