/*
 * Searches the object graph breadth first, from the static fields of the chosen assemblies to the
 * held object, and then follows the recorded steps back to print the way. Look reads one field and
 * passes its value to Add, which records where an object was first reached from and queues it for
 * its own fields or items to be read.
 */
using System.Collections;
using System.Reflection;

namespace Tests.StartupTests;

/// <summary>Tells what keeps an object in memory, as a way through fields that begins at a static one.</summary>
internal static class Holder
{
    private const BindingFlags Own =
        BindingFlags.Static | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    public static string Of(object held)
    {
        var ways = new Dictionary<object, (object? From, string Name)>(ReferenceEqualityComparer.Instance);
        var open = new Queue<object>();
        foreach (
            var type in GameBoot
                .GameAssemblies.Concat([typeof(App).Assembly, typeof(HeadlessGame).Assembly])
                .SelectMany(assembly => assembly.GetTypes())
        )
        foreach (var field in type.GetFields(Own).Where(field => field.IsStatic && !field.IsLiteral && !type.ContainsGenericParameters))
            Look(field, from: null);
        // The search ends as soon as the held object has an entry, or when nothing is left to
        // open.
        while (open.TryDequeue(out var from) && !ways.ContainsKey(held))
        {
            if (from is Array { Rank: 1 } array && !array.GetType().GetElementType()!.IsPrimitive)
                foreach (var item in (IEnumerable)array)
                    Add(item, from, "[]");
            // DeclaredOnly yields the fields of one type at a time, so the loop climbs to the base
            // types to find their private fields too.
            for (var type = from.GetType(); type is not null && from is not Array; type = type.BaseType)
                foreach (var field in type.GetFields(Own).Where(field => !field.IsStatic))
                    Look(field, from);
        }
        var way = new List<string>();
        for (object? at = held; at is not null && ways.TryGetValue(at, out var step); at = step.From)
            way.Insert(0, step.Name);
        return way.Count > 0 ? string.Join(" > ", way) : "no static field; a task or a thread, perhaps";

        void Look(FieldInfo field, object? from)
        {
            if (field.FieldType is { IsPrimitive: false, IsPointer: false, IsByRefLike: false })
                Add(field.GetValue(from), from, $"{field.DeclaringType!.Name}.{field.Name}");
        }
        void Add(object? to, object? from, string name)
        {
            // TryAdd keeps the first entry, which ends cycles and gives a way with the fewest
            // steps. A WeakReference is left out because it does not keep its target alive.
            if (to is not (null or string or MemberInfo or WeakReference) && ways.TryAdd(to, (from, name)))
                open.Enqueue(to);
        }
    }
}
