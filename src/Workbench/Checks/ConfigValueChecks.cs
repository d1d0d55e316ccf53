/*
 * Walks a configuration object depth-first and returns its errors as text that starts with a path.
 * FindErrors looks at the members first, through FindErrorsInMembers and FindErrorsInMember, which
 * call it again for each value, and then at the object itself. Json.NET contracts decide what
 * counts as a member, entry or plain value.
 */
using System.Collections;
using Newtonsoft.Json.Serialization;

namespace Workbench;

/// <summary>Finds rewards, prices and packages in the configuration that the game cannot handle.</summary>
internal static partial class ConfigValueChecks
{
    /// <summary>
    /// Shared because a resolver caches the contracts it builds by reflection.
    /// </summary>
    private static readonly IContractResolver ContractResolver = new DefaultContractResolver();

    /// <summary>Returns the errors of a configuration object and all its members, each with its path.</summary>
    public static IEnumerable<string> FindErrors(object? config, string path, bool isForBoardWeek = false)
    {
        // Skips the members too, so nothing below such an object is reported.
        if (config is null or IRemoteConfig { UsesBuiltInConfig: true } or DailyChallengeConfig { Disable: true })
            return [];
        // Once true, this stays true for everything below, so items inside a board week are not
        // reported as misplaced.
        isForBoardWeek = isForBoardWeek || IsBoardWeekConfig(config);
        // The list runs the lazy search once, though its result is both counted and returned.
        var errorsInMembers = FindErrorsInMembers(config, path, isForBoardWeek).ToList();
        // Rewards are checked only if no member has an error. Otherwise, the same error could be reported twice.
        var mightRepeatErrorsOfMembers = errorsInMembers.Count > 0;
        List<string?> errors = [];
        if (!mightRepeatErrorsOfMembers)
            errors.AddRange(FindRewardErrors(config));
        errors.Add(FindFirstErrorInConfig(config));
        if (!mightRepeatErrorsOfMembers && !isForBoardWeek)
            errors.AddRange(FindMisplacedBoardWeekItems(config));
        // Drops the nulls of checks without a finding. Errors of members already have their longer
        // path.
        return errorsInMembers.Concat(errors.OfType<string>().Select(error => $"{path}: {error}"));
    }

    private static bool IsBoardWeekConfig(object config)
    {
        if (config is BoardWeekConfig)
            return true;
        return config is PackageConfig { ConfiguredContents.Items.Count: > 0 } package && ShopChecks.IsBoardWeekPackage(package.ID);
    }

    private static IEnumerable<string> FindErrorsInMembers(object config, string path, bool isForBoardWeek)
    {
        switch (ContractResolver.ResolveContract(config.GetType()))
        {
            case JsonObjectContract contract:
                var members = contract.Properties.Where(member => member is { Ignored: false, Readable: true, Writable: true });
                return members.SelectMany(member =>
                    FindErrorsInMember(member, member.ValueProvider!.GetValue(config), $"{path}.{member.PropertyName}", isForBoardWeek)
                );
            case JsonDictionaryContract:
                var dictionary = (IDictionary)config;
                return dictionary.Keys.Cast<object>().SelectMany(key => FindErrors(dictionary[key], $"{path}.{key}", isForBoardWeek));
            case JsonArrayContract:
                // Two equal entries are reported with the path of the list, not of an entry. This
                // also counts as a member error, so reward checks are skipped for the list and its
                // owners.
                var entries = ((IEnumerable)config).Cast<object>().ToList();
                var errorsInEntries = entries.SelectMany((entry, i) => FindErrors(entry, $"{path}[{i}]", isForBoardWeek));
                return errorsInEntries.Concat(FindDuplicateListEntries(entries).Select(error => $"{path}: {error}"));
            default:
                return [];
        }
    }

    private static IEnumerable<string> FindErrorsInMember(JsonProperty member, object? value, string path, bool isForBoardWeek)
    {
        var attributes = member.AttributeProvider!.GetAttributes(typeof(RequiredContentAttribute), true);
        var requirement = attributes.OfType<RequiredContentAttribute>().FirstOrDefault();
        // Reports only the missing value and does not descend into it.
        if (requirement != null && IsEmptyOrZero(value))
            return [$"{path} is missing, empty or 0: {requirement.ConsequenceIfMissing}"];
        return FindErrors(value, path, isForBoardWeek);
    }

    /// <summary>
    /// Each number pattern matches only its own type: int 0 and -1 count as empty, float 0.5 does
    /// not. A boxed enum is no int, so it is converted first.
    /// </summary>
    private static bool IsEmptyOrZero(object? value) =>
        value is null or "" or < 1 or < 1L or <= 0f or ICollection { Count: 0 } || (value is Enum kind && Convert.ToInt32(kind) == 0);
}
