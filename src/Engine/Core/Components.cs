/*
 * Keeps a list of components for each recurring hook. Join files a component under the hooks that
 * its type overrides, found once per type by reflection. AwaitStart queues it for StartNew, and
 * Run skips it until it has started.
 */
using System.Reflection;

namespace Engine;

/// <summary>For each recurring hook, the components that override it, in the order of their creation.</summary>
internal static class Components
{
    private static readonly Hook[] Recurring = [Hook.FixedUpdate, Hook.Update, Hook.Animate, Hook.LateUpdate];
    /// <summary>
    /// Indexed by the hook's numeric value, so the recurring hooks must be 0 to 3.
    /// </summary>
    private static readonly List<Component>[] Users =
    [
        [],
        [],
        [],
        [],
    ];
    private static readonly Dictionary<Type, Hook[]> HooksByType = [];
    private static readonly Queue<Component> Unstarted = [];

    public static void Join(Component component)
    {
        var type = component.GetType();
        if (!HooksByType.TryGetValue(type, out var hooks))
            HooksByType[type] = hooks = HooksOf(type);
        foreach (var hook in hooks)
            Users[(int)hook].Add(component);
    }

    public static void AwaitStart(Component component) => Unstarted.Enqueue(component);

    public static void StartNew()
    {
        // Components queued during a Start are handled in this same call, and one that is not
        // running leaves the queue unstarted.
        while (Unstarted.TryDequeue(out var component))
            if (component is { IsRunning: true, IsStarted: false })
                component.Run(Hook.Start);
    }

    public static void Run(Hook hook)
    {
        var users = Users[(int)hook];
        users.RemoveAll(static component => component.IsDestroyed);
        // The count is fixed first, so components that join during the loop wait for the next run.
        for (int i = 0, count = users.Count; i < count; i++)
            if (users[i] is { IsRunning: true, IsStarted: true })
                users[i].Run(hook);
    }

    /// <summary>
    /// The lookup uses the hook's name, so the methods must be named exactly like the hooks.
    /// </summary>
    private static Hook[] HooksOf(Type type) =>
        Array.FindAll(Recurring, hook =>
            hook == Hook.Animate
                ? type.IsAssignableTo(typeof(IAnimated))
                : type.GetMethod(hook.ToString(), BindingFlags.Instance | BindingFlags.NonPublic, Type.EmptyTypes)?.DeclaringType
                    != typeof(Component)
        );
}
