/*
 * Searches breadth-first from the static fields of the game's and the tests' assemblies until it
 * reaches the given object, and returns the chain of fields and array items that leads there. The
 * static fields fill the queue, then the loop takes out one object at a time and adds what its
 * fields or items refer to. The dictionary of sources marks objects as seen and also holds the
 * step back from which the path is put together.
 */
using System.Collections;
using System.Reflection;

namespace Tests.StartupTests;

/// <summary>Finds out why an object is still in memory.</summary>
internal static class ObjectReferencePathFinder
{
    /// <summary>
    /// Reflection does not return the private fields of base classes, so each type is asked for its
    /// own fields and the search climbs through BaseType itself.
    /// </summary>
    private const BindingFlags DeclaredMemberFlags =
        BindingFlags.Static | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    public static string DescribePathFromStaticFieldTo(object target)
    {
        // Compared by reference, as an overridden Equals would take two equal objects for one and
        // hide the path through the second.
        var sources = new Dictionary<object, (object? From, string Name)>(ReferenceEqualityComparer.Instance);
        var open = new Queue<object>();
        // Constants are left out, and so are open generic types, whose static fields have no value
        // that can be read.
        foreach (
            var type in GameBoot
                .GameAssemblies.Concat([typeof(App).Assembly, typeof(HeadlessGame).Assembly])
                .SelectMany(assembly => assembly.GetTypes())
        )
        foreach (
            var field in type.GetFields(DeclaredMemberFlags)
                .Where(field => field.IsStatic && !field.IsLiteral && !type.ContainsGenericParameters)
        )
            AddFieldValue(field, from: null);
        while (open.TryDequeue(out var from) && !sources.ContainsKey(target))
        {
            if (from is Array { Rank: 1 } array && !array.GetType().GetElementType()!.IsPrimitive)
                foreach (var item in (IEnumerable)array)
                    Add(item, from, "[]");
            for (var type = from.GetType(); type is not null && from is not Array; type = type.BaseType)
                foreach (var field in type.GetFields(DeclaredMemberFlags).Where(field => !field.IsStatic))
                    AddFieldValue(field, from);
        }
        var path = new List<string>();
        // Walks back from the target to the static field, whose From is null. Each step goes to
        // the front, so the result reads like "A.Cache > B._items > []".
        for (object? at = target; at is not null && sources.TryGetValue(at, out var step); at = step.From)
            path.Insert(0, step.Name);
        return path.Count > 0 ? string.Join(" > ", path) : "no static field; a task or a thread, perhaps";

        void AddFieldValue(FieldInfo field, object? from)
        {
            if (field.FieldType is { IsPrimitive: false, IsPointer: false, IsByRefLike: false })
                Add(field.GetValue(from), from, $"{field.DeclaringType!.Name}.{field.Name}");
        }
        void Add(object? to, object? from, string name)
        {
            // TryAdd keeps the first way to an object, which is also a shortest one, and queues
            // the object just once, so that cycles end.
            if (to is not (null or string or MemberInfo or WeakReference) && sources.TryAdd(to, (from, name)))
                open.Enqueue(to);
        }
    }
}
