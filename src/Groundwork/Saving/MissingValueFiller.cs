using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using Newtonsoft.Json.Serialization;

namespace Groundwork;

/// <summary>
/// Repairs an object that was read from JSON. A member with an implausible number or a forbidden null gets the value that it has in a new
/// object. Empty list entries are removed.
/// </summary>
/// <param name="createPart">
/// Creates objects whose constructors need parameters. If it returns null, the JSON reader's constructor is used.
/// </param>
/// <param name="isFoundByIndex">
/// Returns true for types whose entries are identified by their index, so that empty entries must not be removed.
/// </param>
public sealed class MissingValueFiller(Func<Type, object?>? createPart = null, Predicate<Type>? isFoundByIndex = null)
{
    private const int MaxPlausibleIntValue = 1_000_000_000;
    private const long MaxPlausibleUnixMs = 100_000_000_000_000;

    private static readonly IContractResolver ContractResolver = JsonSerializer.CreateDefault().ContractResolver;
    private static readonly ConcurrentDictionary<Type, SerializedMember[]> MembersByType = [];

    /// <summary>The paths of all values that were filled or removed.</summary>
    public List<string> PathsOfRepairedValues { get; } = [];

    /// <summary>Repairs an object that only contains types without constructor parameters.</summary>
    public static T? FillMissingValues<T>(T? target)
        where T : class
    {
        if (target != null)
            Log.RunAndLogErrors(() => new MissingValueFiller().FillMissingValuesOfObject(target));
        return target;
    }

    public void FillMissingValuesOfObject(object part, string path = "")
    {
        switch (ContractResolver.ResolveContract(part.GetType()))
        {
            case JsonDictionaryContract { DictionaryValueType: { } valueType } when CanHaveMissingValues(valueType):
                if (part is IDictionary dictionary)
                    FillMissingValuesInDictionary(dictionary, valueType, path);
                break;
            case JsonArrayContract { CollectionItemType: { } entryType } when CanHaveMissingValues(entryType):
                if (part is IList list)
                    FillMissingValuesInList(list, entryType, path);
                else
                    FillMissingValuesInEntries((IEnumerable)part, path);
                break;
            case JsonObjectContract:
                FillMissingValuesOfMembers(part, path);
                break;
        }
    }

    private void FillMissingValuesInDictionary(IDictionary dictionary, Type valueType, string path)
    {
        foreach (var key in dictionary.Keys.Cast<object>().ToList())
        {
            var value = FillOrCreateEntry(dictionary[key], valueType, $"{path}.{key}");
            if (value == null)
                dictionary.Remove(key);
            else
                dictionary[key] = value;
        }
    }

    private void FillMissingValuesInEntries(IEnumerable entries, string path)
    {
        foreach (var entry in entries)
        {
            if (entry != null)
                FillMissingValuesOfObject(entry, path);
        }
    }

    private void FillMissingValuesInList(IList list, Type type, string path)
    {
        for (var i = list.Count - 1; i >= 0; i--)
        {
            var isNullThatCannotBeRemoved = list[i] == null && list.IsFixedSize;
            if (isNullThatCannotBeRemoved)
                continue;
            var entry = FillOrCreateEntry(list[i], type, $"{path}[{i}]");
            if (entry == null)
                list.RemoveAt(i);
            else if (!list.IsReadOnly)
                list[i] = entry;
        }
    }

    /// <summary>Returns the filled entry, or null if the entry is empty and must be removed.</summary>
    private object? FillOrCreateEntry(object? entry, Type type, string path)
    {
        if (entry == null)
        {
            PathsOfRepairedValues.Add(path);
            var mustKeepIndexes = isFoundByIndex?.Invoke(type) == true;
            if (!mustKeepIndexes)
                return null;
            entry = CreateDefaultValue(type);
        }
        FillMissingValuesOfObject(entry!, path);
        return entry;
    }

    private void FillMissingValuesOfMembers(object part, string path)
    {
        object? emptyPart = null;
        foreach (var member in GetMembers(part.GetType()))
        {
            var value = member.ValueProvider.GetValue(part);
            if (member.IsNumber)
            {
                if (!IsPlausibleCountOrTime(value!))
                    member.ValueProvider.SetValue(part, GetDefaultValueAndListRepairedPath(member));
                continue;
            }

            if (value == null && member.CanBeNull)
                continue;
            value ??= GetDefaultValueAndListRepairedPath(member);
            FillMissingValuesOfObject(value!, GetMemberPath(member));
            // A struct is filled as a boxed copy, which must be written back.
            member.ValueProvider.SetValue(part, value);
        }

        object? GetDefaultValueAndListRepairedPath(SerializedMember member)
        {
            emptyPart ??= CreateDefaultValue(part.GetType());
            var value = member.ValueProvider.GetValue(emptyPart!) ?? CreateDefaultValue(member.Property.PropertyType!);
            PathsOfRepairedValues.Add(GetMemberPath(member));
            return value;
        }

        string GetMemberPath(SerializedMember member) => $"{path}.{member.Property.PropertyName}";
    }

    /// <summary>Creates an empty value in the same way as the JSON reader does for an empty object or array.</summary>
    private object? CreateDefaultValue(Type type)
    {
        if (type == typeof(string))
            return "";
        var part = createPart?.Invoke(type);
        if (part != null)
            return part;
        var emptyJson = ContractResolver.ResolveContract(type) is JsonArrayContract ? "[]" : "{}";
        return JsonConvert.DeserializeObject(emptyJson, type);
    }

    private static bool CanHaveMissingValues(Type type) => !type.IsValueType || GetMembers(type).Length > 0;

    /// <summary>
    /// True if a number is plausible. An int is checked as a count, whose highest value means "unlimited", and a long as a time in
    /// milliseconds.
    /// </summary>
    private static bool IsPlausibleCountOrTime(object number) =>
        number switch
        {
            int value => value is int.MaxValue or > -MaxPlausibleIntValue and < MaxPlausibleIntValue,
            long value => value is > -MaxPlausibleUnixMs and < MaxPlausibleUnixMs,
            _ => true,
        };

    /// <summary>Returns the members of a type that are saved, without simple values that are always valid.</summary>
    private static SerializedMember[] GetMembers(Type type)
    {
        if (!MembersByType.TryGetValue(type, out var members))
        {
            members = FindMembersToCheck(type);
            MembersByType[type] = members;
        }
        return members;
    }

    private static SerializedMember[] FindMembersToCheck(Type type)
    {
        if (ContractResolver.ResolveContract(type) is not JsonObjectContract contract)
            return [];
        var savedProperties = contract.Properties.Where(property => property is { Ignored: false, Readable: true, Writable: true });
        var checkedProperties = savedProperties.Where(property => IsNumber(property) || CanHaveMissingValues(property.PropertyType!));
        return [.. checkedProperties.Select(property => new SerializedMember(property, property.ValueProvider!, IsNumber(property)))];

        static bool IsNumber(JsonProperty property) => property.PropertyType == typeof(int) || property.PropertyType == typeof(long);
    }

    private sealed record SerializedMember(JsonProperty Property, IValueProvider ValueProvider, bool IsNumber)
    {
        private bool? _canBeNull;

        /// <summary>True if the member's declaration allows null. This is slow to determine.</summary>
        public bool CanBeNull => _canBeNull ??= Nullability != NullabilityState.NotNull;

        private NullabilityState Nullability
        {
            get
            {
                const BindingFlags Any = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
                var owner = Property.DeclaringType!;
                var memberField = owner.GetField(Property.UnderlyingName!, Any);
                if (memberField != null)
                    return new NullabilityInfoContext().Create(memberField).ReadState;
                var property = owner.GetProperty(Property.UnderlyingName!, Any);
                return property == null ? NullabilityState.Unknown : new NullabilityInfoContext().Create(property).ReadState;
            }
        }
    }
}
