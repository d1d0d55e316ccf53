/*
 * Makes a deep copy by walking an object graph with reflection. CopyObject picks a copier by the
 * runtime type of each value, builds it on first use and keeps it in the static CopiersByType. The
 * copiers for arrays, dictionaries and other objects call CopyObject again for nested values and
 * pass the depth on. Objects are cloned shallowly first, then the saved fields that need it get
 * their own copies.
 */
using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using Newtonsoft.Json.Linq;

namespace Groundwork;

/// <summary>
/// Copies an object so that it can be converted to JSON in the background while the game continues. Only saved values are copied;
/// everything else, such as caches, is shared.
/// </summary>
public static class InMemorySaveCopier
{
    /// <summary>
    /// The root has depth 0, so a value at depth 64 is still copied and one at 65 throws. Without a
    /// limit, a cycle would overflow the stack.
    /// </summary>
    private const int MaxNestingDepth = 64;
    private const BindingFlags DeclaredInstanceMembers =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private delegate object ObjectCopier(object source, int depth);

    private static readonly Dictionary<Type, ObjectCopier> CopiersByType = [];

    public static T CreateCopy<T>(T save)
        where T : class => (T)CopyObject(save, 0)!;

    private static object? CopyObject(object? source, int depth)
    {
        if (source == null)
            return null;
        if (depth > MaxNestingDepth)
            throw new InvalidOperationException($"{source.GetType().Name} cannot be copied, because it contains a reference to itself.");
        // A field declared as a base class or interface is thus copied with the saved fields of
        // the derived type.
        var type = source.GetType();
        if (!CopiersByType.TryGetValue(type, out var copier))
        {
            copier = CreateCopier(type);
            CopiersByType[type] = copier;
        }
        return copier(source, depth + 1);
    }

    private static ObjectCopier CreateCopier(Type type)
    {
        if (IsCopiedByAssignment(type))
            return (source, _) => source;
        if (type.IsAssignableTo(typeof(JToken)))
            return (source, _) => ((JToken)source).DeepClone();
        if (type.IsAssignableTo(typeof(IDictionary)))
            return CopyDictionary;
        if (type.IsArray)
            return CreateArrayCopier(type.GetElementType()!);

        var fields = GetSavedFields(type).Where(field => !IsCopiedByAssignment(field.FieldType)).ToArray();
        return (source, depth) =>
        {
            var copy = CloneShallow(source);
            // Null fields are skipped, because the clone already holds null. A struct arrives
            // boxed, so SetValue changes the boxed copy.
            foreach (var field in fields)
                if (field.GetValue(source) is { } value)
                    field.SetValue(copy, CopyObject(value, depth));
            return copy;
        };
    }

    private static ObjectCopier CreateArrayCopier(Type element)
    {
        if (IsCopiedByAssignment(element))
            return (source, _) => CloneShallow(source);
        return (source, depth) =>
        {
            // The clone still holds the source's elements, so each slot is read from it and then
            // overwritten.
            var copy = (Array)CloneShallow(source);
            for (var i = 0; i < copy.Length; i++)
                copy.SetValue(CopyObject(copy.GetValue(i), depth), i);
            return copy;
        };
    }

    /// <summary>
    /// Adds the entries to a new dictionary in enumeration order. Keys are shared and only values
    /// are copied. The type needs a public parameterless constructor.
    /// </summary>
    private static object CopyDictionary(object source, int depth)
    {
        var copy = (IDictionary)Activator.CreateInstance(source.GetType())!;
        var entries = ((IDictionary)source).GetEnumerator();
        while (entries.MoveNext())
            copy.Add(entries.Key, CopyObject(entries.Value, depth));
        return copy;
    }

    /// <summary>True if an assignment already creates an independent copy.</summary>
    internal static bool IsCopiedByAssignment(Type type) =>
        type == typeof(string)
        || type.IsPrimitive
        || type.IsEnum
        || (type.IsValueType && type.GetFields(DeclaredInstanceMembers).All(field => IsCopiedByAssignment(field.FieldType)));

    /// <summary>
    /// Climbs through the base classes, because reflection on a derived type does not return their
    /// private fields.
    /// </summary>
    internal static IEnumerable<FieldInfo> GetSavedFields(Type type)
    {
        for (var level = type; level != null; level = level.BaseType)
        {
            // Types of .NET, such as lists, store their content in private fields, so all fields are copied.
            var isRuntimeType = level.Namespace?.StartsWith(nameof(System), StringComparison.Ordinal) == true;
            foreach (var field in level.GetFields(DeclaredInstanceMembers))
                if (isRuntimeType || IsMemberSaved(field, field.IsPublic) || IsBackingFieldOfSavedProperty(field))
                    yield return field;
        }
    }

    // The field of the property "Name" is called "&lt;Name&gt;k__BackingField" or "_name".
    private static bool IsBackingFieldOfSavedProperty(FieldInfo field)
    {
        // "_gold" becomes "gold", which finds the property Gold because case is ignored. Without a
        // matching property the field does not count as a backing field.
        var propertyName = field.Name.Split('>')[0].TrimStart('<', '_');
        var property = field.DeclaringType!.GetProperty(propertyName, DeclaredInstanceMembers | BindingFlags.IgnoreCase);
        return property != null && IsMemberSaved(property, property.GetMethod?.IsPublic == true);
    }

    /// <summary>
    /// JsonProperty makes a non-public member saved, but an ignoring attribute wins over it and
    /// over public visibility.
    /// </summary>
    private static bool IsMemberSaved(MemberInfo member, bool isPublic) =>
        (isPublic || member.IsDefined(typeof(JsonPropertyAttribute)))
        && !member.IsDefined(typeof(JsonIgnoreAttribute))
        && !member.IsDefined(typeof(NonSerializedAttribute));

    /// <summary>
    /// Reaches the protected MemberwiseClone, which keeps the runtime type and runs no constructor.
    /// </summary>
    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = nameof(MemberwiseClone))]
    private static extern object CloneShallow(object source);
}
