using System.Collections;
using Newtonsoft.Json.Serialization;

namespace Workbench;

/// <summary>What a record promises, asks or sells that the game can't do. The game itself leaves such a thing out.</summary>
internal static partial class RewardChecks
{
    private static readonly IContractResolver Contracts = new DefaultContractResolver();

    /// <summary>The faults of a record and of all that it holds, each with its place.</summary>
    /// <param name="isOfAWeek">A board week pays or sells it, and may do so with its own things.</param>
    public static IEnumerable<string> Faults(object? record, string place, bool isOfAWeek = false)
    {
        if (record is null or IRemoteRecord { IsDefault: true })
            return [];
        isOfAWeek |=
            record is EventBoardConfigItem || record is PackageEntry { Goods.Items.Count: > 0 } package && ShopChecks.IsOfAWeek(package.ID);
        List<string> inner =
        [
            .. Contracts.ResolveContract(record.GetType()) switch
            {
                JsonObjectContract members => members
                    .Properties.Where(member => member is { Ignored: false, Readable: true, Writable: true })
                    .SelectMany(member =>
                        FaultsOf(member, member.ValueProvider!.GetValue(record), $"{place}.{member.PropertyName}", isOfAWeek)
                    ),
                JsonDictionaryContract => ((IDictionary)record)
                    .Keys.Cast<object>()
                    .SelectMany(key => Faults(((IDictionary)record)[key], $"{place}.{key}", isOfAWeek)),
                JsonArrayContract => ((IEnumerable)record)
                    .Cast<object>()
                    .SelectMany((entry, i) => Faults(entry, $"{place}[{i}]", isOfAWeek))
                    .Concat(TwinFaults(((IEnumerable)record).Cast<object>()).Select(fault => $"{place}: {fault}")),
                _ => [],
            },
        ];
        // A prize is blamed where it stands, and not once more by the reward around it.
        return inner.Concat(
            (inner.Count == 0 ? PartFaults(record) : [])
                .Append(FaultOf(record))
                .Concat(inner.Count == 0 && !isOfAWeek ? FaultsOfStrangers(record) : [])
                .OfType<string>()
                .Select(fault => $"{place}: {fault}")
        );
    }

    private static IEnumerable<string> FaultsOf(JsonProperty member, object? value, string place, bool isOfAWeek) =>
        IsMissing(value)
        && member.AttributeProvider!.GetAttributes(typeof(RequiredContentAttribute), true).OfType<RequiredContentAttribute>().FirstOrDefault() is { } needed
            ? [$"{place}: {needed.Lack}"]
            : Faults(value, place, isOfAWeek);

    private static bool IsMissing(object? value) =>
        value is null or "" or < 1 or < 1L or <= 0f or ICollection { Count: 0 } || (value is Enum kind && Convert.ToInt32(kind) == 0);

    private static List<RewardEntry> PartsOf(object record) =>
        record switch
        {
            IReward reward => [.. reward.Parts()],
            BundleItemExtra item => [RewardEntry.Item(item.SetID, item.LevelID, item.Amount)],
            _ => [],
        };

    private static IEnumerable<string> PartFaults(object record)
    {
        var parts = PartsOf(record);
        if (
            parts.Count == 0
            && record
                is IReward
                    and not (
                        SupReward { EventCurrencyReward: not null }
                        or RecurringRewardData { EventCurrencyReward: not null }
                        or PrizeWheelItemData { JackpotLevel: > 0 }
                    )
        )
            yield return "a reward of nothing";
        foreach (var part in parts.Concat(parts.SelectMany(part => part.Contents ?? [])))
            if (part.FindFault() is { } fault && !IsForOthers(part, record))
                yield return $"{part.Describe()}: {fault}";
    }

    /// <summary>Elsewhere a board week's things leave an empty card, and bring nothing.</summary>
    private static IEnumerable<string> FaultsOfStrangers(object record) =>
        from part in PartsOf(record)
        where EventChecks.Owns(part)
        select $"{part.Describe()}: it can be had only on the board of its week";

    /// <summary>Names of items are looked up by <see cref="NameChecks"/>, also those of a feature, and an event pays its own currency.</summary>
    private static bool IsForOthers(RewardEntry part, object record) =>
        part is { Kind: GameRewardType.Item, Id: > 0, Level: > 0, Amount: > 0 } || (record is EventCurrencyReward && part.Amount > 0);
}
