using System.Collections;
using Newtonsoft.Json.Serialization;

namespace Workbench;

/// <summary>What a record promises, asks or sells that the game can't do. The game itself leaves such a thing out.</summary>
internal static partial class ConfigValueChecks
{
    private static readonly IContractResolver ContractResolver = new DefaultContractResolver();

    /// <summary>The faults of a record and of all that it holds, each with its place.</summary>
    /// <param name="isForBoardWeek">A board week pays or sells it, and may do so with its own things.</param>
    public static IEnumerable<string> FindErrors(object? config, string path, bool isForBoardWeek = false)
    {
        if (config is null or IRemoteConfig { IsDefault: true })
            return [];
        isForBoardWeek |=
            config is EventBoardConfigItem
            || config is PackageEntry { OwnContents.Items.Count: > 0 } package && ShopChecks.IsBoardWeekPackage(package.ID);
        List<string> inner =
        [
            .. ContractResolver.ResolveContract(config.GetType()) switch
            {
                JsonObjectContract members => members
                    .Properties.Where(member => member is { Ignored: false, Readable: true, Writable: true })
                    .SelectMany(member =>
                        FindMemberErrors(member, member.ValueProvider!.GetValue(config), $"{path}.{member.PropertyName}", isForBoardWeek)
                    ),
                JsonDictionaryContract => ((IDictionary)config)
                    .Keys.Cast<object>()
                    .SelectMany(key => FindErrors(((IDictionary)config)[key], $"{path}.{key}", isForBoardWeek)),
                JsonArrayContract => ((IEnumerable)config)
                    .Cast<object>()
                    .SelectMany((entry, i) => FindErrors(entry, $"{path}[{i}]", isForBoardWeek))
                    .Concat(FindDuplicateEntries(((IEnumerable)config).Cast<object>()).Select(fault => $"{path}: {fault}")),
                _ => [],
            },
        ];
        // A prize is blamed where it stands, and not once more by the reward around it.
        return inner.Concat(
            (inner.Count == 0 ? FindRewardErrors(config) : [])
                .Append(FindErrorInValues(config))
                .Concat(inner.Count == 0 && !isForBoardWeek ? FindMisplacedBoardWeekItems(config) : [])
                .OfType<string>()
                .Select(fault => $"{path}: {fault}")
        );
    }

    private static IEnumerable<string> FindMemberErrors(JsonProperty member, object? value, string path, bool isForBoardWeek) =>
        IsEmptyValue(value)
        && member
            .AttributeProvider!.GetAttributes(typeof(RequiredContentAttribute), true)
            .OfType<RequiredContentAttribute>()
            .FirstOrDefault()
            is { } needed
            ? [$"{path}: {needed.ConsequenceIfMissing}"]
            : FindErrors(value, path, isForBoardWeek);

    private static bool IsEmptyValue(object? value) =>
        value is null or "" or < 1 or < 1L or <= 0f or ICollection { Count: 0 } || (value is Enum kind && Convert.ToInt32(kind) == 0);

    private static List<RewardEntry> GetRewardEntries(object config) =>
        config switch
        {
            IReward reward => [.. reward.GetUncheckedEntries()],
            PackageItem item => [RewardEntry.CreateItem(item.SetID, item.LevelID, item.Amount)],
            _ => [],
        };

    private static IEnumerable<string> FindRewardErrors(object config)
    {
        var parts = GetRewardEntries(config);
        if (
            parts.Count == 0
            && config
                is IReward
                    and not (
                        SupReward { EventCurrencyReward: not null }
                        or RecurringRewardData { EventCurrencyReward: not null }
                        or PrizeWheelItemData { JackpotLevel: > 0 }
                    )
        )
            yield return "a reward of nothing";
        foreach (var part in parts.Concat(parts.SelectMany(part => part.Contents ?? [])))
            if (part.FindError() is { } fault && !IsCheckedElsewhere(part, config))
                yield return $"{part.GetDescription()}: {fault}";
    }

    /// <summary>Elsewhere a board week's things leave an empty card, and bring nothing.</summary>
    private static IEnumerable<string> FindMisplacedBoardWeekItems(object config) =>
        from part in GetRewardEntries(config)
        where EventChecks.IsBoardWeekItem(part)
        select $"{part.GetDescription()}: it can be had only on the board of its week";

    /// <summary>Names of items are looked up by <see cref="ContentReferenceChecks"/>, also those of a feature, and an event pays its own currency.</summary>
    private static bool IsCheckedElsewhere(RewardEntry part, object config) =>
        part is { Kind: GameRewardType.Item, Id: > 0, Level: > 0, Amount: > 0 } || (config is EventCurrencyReward && part.Amount > 0);
}
