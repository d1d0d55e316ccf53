/*
 * Calls the start and per-frame methods of components. A component registers once when it is
 * created and is queued when it becomes active before its start. App.RunFrame then empties the
 * queue and runs one hook after another, and only started, active components take part.
 */
using System.Reflection;

namespace Engine;

/// <summary>
/// Lists, for each method that is called in every frame, the components that override it, in the order of their creation.
/// </summary>
internal static class ComponentScheduler
{
    private static readonly LifecycleHook[] PerFrameHooks =
    [
        LifecycleHook.FixedUpdate,
        LifecycleHook.Update,
        LifecycleHook.Animate,
        LifecycleHook.LateUpdate,
    ];
    /// <summary>
    /// Indexed by the numeric value of the hook, so the per-frame hooks must stay the first four
    /// values of LifecycleHook.
    /// </summary>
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
        {
            hooks = Array.FindAll(PerFrameHooks, hook => OverridesHook(type, hook));
            HooksByType[type] = hooks;
        }
        foreach (var hook in hooks)
            ComponentsByHook[(int)hook].Add(component);
    }

    public static void QueueForStart(Component component) => ComponentsToStart.Enqueue(component);

    public static void StartQueuedComponents()
    {
        // Components queued by a start method also start in this loop. One that was disabled
        // meanwhile is dropped, and enabling it queues it again.
        while (ComponentsToStart.TryDequeue(out var component))
            if (component is { IsActiveAndEnabled: true, IsStarted: false })
                component.RunLifecycleHook(LifecycleHook.Start);
    }

    public static void RunHookOfAllComponents(LifecycleHook hook)
    {
        var components = ComponentsByHook[(int)hook];
        // Destroyed components are removed only here, before the loop, so that indices stay valid
        // while hooks run.
        components.RemoveAll(static component => component.IsDestroyed);
        // Components that are added during this loop first run in the next frame.
        var count = components.Count;
        for (var i = 0; i < count; i++)
            if (components[i] is { IsActiveAndEnabled: true, IsStarted: true })
                components[i].RunLifecycleHook(hook);
    }

    private static bool OverridesHook(Type type, LifecycleHook hook)
    {
        if (hook == LifecycleHook.Animate)
            return type.IsAssignableTo(typeof(IAnimated));
        // The lookup uses the enum name, so it must equal the method name. An override inherited
        // from an intermediate class counts too.
        var method = type.GetMethod(hook.ToString(), BindingFlags.Instance | BindingFlags.NonPublic, Type.EmptyTypes);
        return method?.DeclaringType != typeof(Component);
    }
}
