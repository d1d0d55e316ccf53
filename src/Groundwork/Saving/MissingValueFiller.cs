using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using Newtonsoft.Json.Serialization;

namespace Groundwork;

/// <summary>
/// Fills the holes of a record that was read. What its classes declare as never null, and yet is missing or null, becomes what a new
/// object holds there, as do numbers that no game can reach; entries without content go. What may be null stays as it is.
/// </summary>
/// <param name="newPart">Makes a part whose constructor needs more than the reader has; null leaves it to the reader's constructor.</param>
/// <param name="isFoundByPlace">Tells the entries that are known by their place in a list, so that an empty one may not go.</param>
public sealed class MissingValueFiller(Func<Type, object?>? newPart = null, Predicate<Type>? isFoundByPlace = null)
{
    private const int HighestCount = 1_000_000_000;
    private const long LatestTime = 100_000_000_000_000;

    private static readonly IContractResolver Contracts = JsonSerializer.CreateDefault().ContractResolver;
    private static readonly ConcurrentDictionary<Type, Member[]> Members = [];

    /// <summary>Where something was filled in or left out.</summary>
    public List<string> Changes { get; } = [];

    /// <summary>For records that need no more than their own constructors.</summary>
    public static T? Of<T>(T? record)
        where T : class
    {
        if (record != null)
            Log.Guard(() => new MissingValueFiller().Complete(record));
        return record;
    }

    public void Complete(object part, string path = "")
    {
        switch (Contracts.ResolveContract(part.GetType()))
        {
            case JsonDictionaryContract { DictionaryValueType: { } type } when CanHaveHoles(type) && part is IDictionary map:
                foreach (var key in map.Keys.Cast<object>().ToList())
                    if (CompleteEntry(map[key], type, $"{path}.{key}") is { } value)
                        map[key] = value;
                    else
                        map.Remove(key);
                break;
            case JsonArrayContract { CollectionItemType: { } type } when CanHaveHoles(type):
                if (part is IList list)
                    CompleteList(list, type, path);
                else
                    foreach (var entry in (IEnumerable)part)
                        if (entry != null)
                            Complete(entry, path);
                break;
            case JsonObjectContract:
                CompleteMembers(part, path);
                break;
        }
    }

    private void CompleteList(IList list, Type type, string path)
    {
        for (var i = list.Count - 1; i >= 0; i--)
        {
            if (list.IsFixedSize && list[i] == null)
                continue;
            var entry = CompleteEntry(list[i], type, $"{path}[{i}]");
            if (entry == null)
                list.RemoveAt(i);
            else if (!list.IsReadOnly)
                list[i] = entry;
        }
    }

    private object? CompleteEntry(object? entry, Type type, string path)
    {
        if (entry == null)
        {
            Changes.Add(path);
            if (isFoundByPlace?.Invoke(type) != true)
                return null;
            entry = Make(type);
        }
        Complete(entry!, path);
        return entry;
    }

    private void CompleteMembers(object part, string path)
    {
        object? fresh = null;
        foreach (var member in MembersOf(part.GetType()))
        {
            var value = member.Values.GetValue(part);
            if (value == null ? member.MayBeNull : member.IsNumber && IsWithinReach(value))
                continue;
            var name = $"{path}.{member.Property.PropertyName}";
            if (value == null || member.IsNumber)
            {
                fresh ??= Make(part.GetType());
                value = member.Values.GetValue(fresh!) ?? Make(member.Property.PropertyType!);
                Changes.Add(name);
            }
            if (!member.IsNumber)
                Complete(value!, name);
            // A structure is completed in a box of its own.
            member.Values.SetValue(part, value);
        }
    }

    /// <summary>As the reader makes it of an empty text.</summary>
    private object? Make(Type type) =>
        type == typeof(string)
            ? ""
            : newPart?.Invoke(type)
                ?? JsonConvert.DeserializeObject(Contracts.ResolveContract(type) is JsonArrayContract ? "[]" : "{}", type);

    private static bool CanHaveHoles(Type type) => !type.IsValueType || MembersOf(type).Length > 0;

    /// <summary>The highest of all means "without end"; times are in milliseconds.</summary>
    private static bool IsWithinReach(object number) =>
        number switch
        {
            int value => value is int.MaxValue or > -HighestCount and < HighestCount,
            long value => value is > -LatestTime and < LatestTime,
            _ => true,
        };

    /// <summary>What the file format knows of a class, without plain values that are right whatever they are.</summary>
    private static Member[] MembersOf(Type type)
    {
        if (Members.TryGetValue(type, out var known))
            return known;
        return Members[type] = Contracts.ResolveContract(type) is JsonObjectContract contract
            ?
            [
                .. contract
                    .Properties.Where(property => property is { Ignored: false, Readable: true, Writable: true })
                    .Where(property => IsNumber(property) || CanHaveHoles(property.PropertyType!))
                    .Select(property => new Member(property, property.ValueProvider!, IsNumber(property))),
            ]
            : [];

        static bool IsNumber(JsonProperty property) => property.PropertyType == typeof(int) || property.PropertyType == typeof(long);
    }

    private sealed record Member(JsonProperty Property, IValueProvider Values, bool IsNumber)
    {
        private bool? _mayBeNull;

        /// <summary>As its class declares it. To find that out is slow, and most members are never asked.</summary>
        public bool MayBeNull => _mayBeNull ??= Annotation != NullabilityState.NotNull;

        private NullabilityState Annotation
        {
            get
            {
                const BindingFlags Any = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
                var owner = Property.DeclaringType!;
                return owner.GetField(Property.UnderlyingName!, Any) is { } value ? new NullabilityInfoContext().Create(value).ReadState
                    : owner.GetProperty(Property.UnderlyingName!, Any) is { } other ? new NullabilityInfoContext().Create(other).ReadState
                    : NullabilityState.Unknown;
            }
        }
    }
}
