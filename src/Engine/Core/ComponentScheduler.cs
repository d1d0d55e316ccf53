using System.Reflection;

namespace Engine;

/// <summary>For each recurring hook, the components that override it, in the order of their creation.</summary>
internal static class ComponentScheduler
{
    private static readonly LifecycleHook[] RecurringHooks =
    [
        LifecycleHook.FixedUpdate,
        LifecycleHook.Update,
        LifecycleHook.Animate,
        LifecycleHook.LateUpdate,
    ];
    private static readonly List<Component>[] ComponentsByHook =
    [
        [],
        [],
        [],
        [],
    ];
    private static readonly Dictionary<Type, LifecycleHook[]> HooksByType = [];
    private static readonly Queue<Component> ComponentsToStart = [];

    public static void Register(Component component)
    {
        var type = component.GetType();
        if (!HooksByType.TryGetValue(type, out var hooks))
            HooksByType[type] = hooks = FindHooks(type);
        foreach (var hook in hooks)
            ComponentsByHook[(int)hook].Add(component);
    }

    public static void QueueStart(Component component) => ComponentsToStart.Enqueue(component);

    public static void StartQueued()
    {
        while (ComponentsToStart.TryDequeue(out var component))
            if (component is { IsRunning: true, IsStarted: false })
                component.RunHook(LifecycleHook.Start);
    }

    public static void RunHook(LifecycleHook hook)
    {
        var users = ComponentsByHook[(int)hook];
        users.RemoveAll(static component => component.IsDestroyed);
        for (int i = 0, count = users.Count; i < count; i++)
            if (users[i] is { IsRunning: true, IsStarted: true })
                users[i].RunHook(hook);
    }

    private static LifecycleHook[] FindHooks(Type type) =>
        Array.FindAll(RecurringHooks, hook =>
            hook == LifecycleHook.Animate
                ? type.IsAssignableTo(typeof(IAnimated))
                : type.GetMethod(hook.ToString(), BindingFlags.Instance | BindingFlags.NonPublic, Type.EmptyTypes)?.DeclaringType
                    != typeof(Component)
        );
}
