namespace RibbonRoom;

/// <summary>Marks what may be registered with the <see cref="ServiceLocator"/>.</summary>
public interface IGameService;

/// <summary>Lets the components that exist once in a scene find each other by type.</summary>
public sealed class ServiceLocator
{
    private static ServiceLocator? _instance;
    private readonly Dictionary<string, IGameService> _services = [];

    private ServiceLocator() { }

    public static ServiceLocator Instance => _instance ??= new();

    /// <summary>The first registration under a type stays.</summary>
    public void Register<T>(T service)
        where T : IGameService
    {
        string name = typeof(T).Name;
        if (!_services.TryAdd(name, service))
            LogManager.LogWarning($"Attempted to register service of type {name} which is already registered with the {GetType().Name}.");
    }

    public void Unregister<T>()
        where T : IGameService
    {
        string name = typeof(T).Name;
        if (!_services.Remove(name))
            LogManager.LogWarning($"Attempted to unregister service of type {name} which is not registered with the {GetType().Name}.");
    }

    public T? Get<T>()
        where T : class, IGameService
    {
        var service = Find<T>();
        if (service is null)
            LogManager.LogWarning($"{typeof(T).Name} not registered with {GetType().Name}");
        return service;
    }

    /// <summary>Like <see cref="Get{T}"/>, for callers to whom a missing service is nothing unusual.</summary>
    public T? Find<T>()
        where T : class, IGameService => (T?)_services.GetValueOrDefault(typeof(T).Name);
}
