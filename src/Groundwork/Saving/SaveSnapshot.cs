/*
 * Walks an object graph by runtime type: the entry point hands the root to a recursive copy step,
 * which looks up a delegate for the type, building it on first use, and that delegate calls the
 * copy step again for nested values. Reflection therefore selects the fields once per type. The
 * delegate cache is a plain static dictionary without a lock, so calls must not overlap. An object
 * that is reachable by two saved paths is copied twice.
 */
using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using Newtonsoft.Json.Linq;

namespace Groundwork;

/// <summary>
/// Takes the snapshot that the save worker serialises while play goes on: everything that ends up in the JSON is copied,
/// everything else (caches, links to live objects) is shared. It costs a small fraction of the serialisation itself.
/// </summary>
public static class SaveSnapshot
{
    /// <summary>
    /// A list uses two levels, one for itself and one for its inner array, so nested lists reach
    /// the limit twice as fast.
    /// </summary>
    private const int MaxDepth = 64;
    private const BindingFlags Declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private delegate object Copier(object source, int depth);

    private static readonly Dictionary<Type, Copier> Copiers = [];

    public static T Of<T>(T record)
        where T : class => (T)Copy(record, 0)!;

    private static object? Copy(object? source, int depth)
    {
        if (source == null)
            return null;
        // Visited objects are not remembered, so this limit is what ends a cycle, before the stack
        // overflows.
        if (depth > MaxDepth)
            throw new InvalidOperationException($"A saved {source.GetType().Name} refers back to itself.");
        var type = source.GetType();
        if (!Copiers.TryGetValue(type, out var copier))
            Copiers[type] = copier = CopierFor(type);
        return copier(source, depth + 1);
    }

    private static Copier CopierFor(Type type)
    {
        if (IsFlat(type))
            return (source, _) => source;
        if (type.IsAssignableTo(typeof(JToken)))
            return (source, _) => ((JToken)source).DeepClone();
        // Must come before the general case, which would treat a dictionary as a runtime type and
        // copy its keys and comparer too.
        if (type.IsAssignableTo(typeof(IDictionary)))
            return CopyDictionary;
        if (type.IsArray)
            return ArrayCopier(type.GetElementType()!);

        // The shallow clone already holds independent values for flat fields, so only the others
        // are visited.
        var fields = SavedFields(type).Where(field => !IsFlat(field.FieldType)).ToArray();
        return (source, depth) =>
        {
            // A struct arrives boxed, and its clone is a new box that SetValue can change in
            // place.
            var copy = Shallow(source);
            foreach (var field in fields)
                if (field.GetValue(source) is { } value)
                    field.SetValue(copy, Copy(value, depth));
            return copy;
        };
    }

    private static Copier ArrayCopier(Type element)
    {
        if (IsFlat(element))
            return (source, _) => Shallow(source);
        return (source, depth) =>
        {
            // Elements are reached by a single index, so the array must have one dimension.
            var copy = (Array)Shallow(source);
            for (var i = 0; i < copy.Length; i++)
                copy.SetValue(Copy(copy.GetValue(i), depth), i);
            return copy;
        };
    }

    /// <summary>
    /// Keys are shared, only values are copied. The type needs a parameterless constructor.
    /// </summary>
    private static object CopyDictionary(object source, int depth)
    {
        var copy = (IDictionary)Activator.CreateInstance(source.GetType())!;
        var entries = ((IDictionary)source).GetEnumerator();
        while (entries.MoveNext())
            copy.Add(entries.Key, Copy(entries.Value, depth));
        return copy;
    }

    /// <summary>Whether plain assignment already gives an independent value.</summary>
    private static bool IsFlat(Type type) =>
        type == typeof(string)
        || type.IsPrimitive
        || type.IsEnum
        || (type.IsValueType && type.GetFields(Declared).All(field => IsFlat(field.FieldType)));

    /// <summary>
    /// Goes up level by level, because reflection on a derived type leaves out private fields of
    /// its bases. In a game class derived from List, its own fields are filtered, while those of
    /// List all count.
    /// </summary>
    private static IEnumerable<FieldInfo> SavedFields(Type type)
    {
        for (var level = type; level != null; level = level.BaseType)
        {
            // The runtime's lists, sets and tuples keep their content in private fields.
            var isRuntimeType = level.Namespace?.StartsWith(nameof(System), StringComparison.Ordinal) == true;
            foreach (var field in level.GetFields(Declared))
                if (isRuntimeType || IsSaved(field, field.IsPublic) || BacksSavedProperty(field))
                    yield return field;
        }
    }

    // "<Name>k__BackingField" and "_name" both stand behind the property "Name".
    private static bool BacksSavedProperty(FieldInfo field) =>
        field.DeclaringType!.GetProperty(field.Name.Split('>')[0].TrimStart('<', '_'), Declared | BindingFlags.IgnoreCase) is { } property
        && IsSaved(property, property.GetMethod?.IsPublic == true);

    /// <summary>
    /// A non-public member counts only with JsonProperty, and either exclusion attribute overrides
    /// that.
    /// </summary>
    private static bool IsSaved(MemberInfo member, bool isPublic) =>
        (isPublic || member.IsDefined(typeof(JsonPropertyAttribute)))
        && !member.IsDefined(typeof(JsonIgnoreAttribute))
        && !member.IsDefined(typeof(NonSerializedAttribute));

    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = nameof(MemberwiseClone))]
    private static extern object Shallow(object source);
}
