namespace RibbonRoom;

public interface IGameService;

/// <summary>Finds services by their type. Only components that exist just once in a scene are registered here.</summary>
public sealed class ServiceLocator
{
    private static ServiceLocator? _instance;
    private readonly Dictionary<string, IGameService> _services = [];

    private ServiceLocator() { }

    public static ServiceLocator Instance => _instance ??= new();

    /// <summary>If the type is already registered, the first service stays.</summary>
    public void Register<T>(T service)
        where T : IGameService
    {
        string name = typeof(T).Name;
        var isAdded = _services.TryAdd(name, service);
        if (!isAdded)
            LogManager.LogWarning($"Attempted to register service of type {name} which is already registered with the {GetType().Name}.");
    }

    public void Unregister<T>()
        where T : IGameService
    {
        string name = typeof(T).Name;
        var isRemoved = _services.Remove(name);
        if (!isRemoved)
            LogManager.LogWarning($"Attempted to unregister service of type {name} which is not registered with the {GetType().Name}.");
    }

    public T? FindOrLogWarning<T>()
        where T : class, IGameService
    {
        var service = Find<T>();
        if (service is null)
            LogManager.LogWarning($"{typeof(T).Name} not registered with {GetType().Name}");
        return service;
    }

    /// <summary>Like <see cref="FindOrLogWarning{T}"/>, but logs no warning if the service is missing.</summary>
    public T? Find<T>()
        where T : class, IGameService => (T?)_services.GetValueOrDefault(typeof(T).Name);
}
