/*
 * Holds the user's attributes in one JSON object and writes that whole object to the key-value
 * store under a single key. Every change goes through SetAttribute or RemoveAttribute, and the
 * batch methods pass save: false so that many changes cost one write. The methods for platform,
 * session and country fill fixed keys, while SaveExperimentEnrollment keeps two parallel arrays of
 * experiment names and variations. With null values, reads give null and writes do nothing.
 */
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>The user's attributes, which rules can use.</summary>
/// <param name="values">Null if there is no config engine. Then nothing is saved, and all attributes are null.</param>
public sealed class UserAttributes(JObject? values)
{
    public const string PLATFORM = "platform";
    public const string USER_ID = "user_id";
    public const string INSTALL_VERSION = "install_version";
    public const string INSTALL_DATE = "install_date";
    public const string SESSION_START = "session_start";
    public const string APP_VERSION = "app_version";
    public const string INACTIVE_DAY_COUNT = "inactive_day_count";
    public const string COUNTRY = "country";
    public const string INSTALL_COUNTRY = "install_country";
    public const string IDFA = "idfa";
    public const string LEVEL = "level";
    /// <summary>
    /// This array and the next one are paired by index: the variation at position i belongs to the
    /// experiment name at position i. Change them together.
    /// </summary>
    public const string ENTERED_EXPERIMENT_NAMES = "tests_entered_names";
    public const string ENTERED_EXPERIMENT_VARIATIONS = "tests_entered_values";
    public const string FEATURE_ACTIVATION_ORDER = "custom_order";
    public const string FEATURE_VALUE_PREFIX = "feature_value_";
    public const string CONFIG_VALUE_SOURCES = "feature_value_trackers";
    /// <summary>
    /// GetCachedAttributes reads this entry and SaveAttributes writes it.
    /// </summary>
    public const string AttributesStoreKey = "vesk_attributes";
    public const string ConfigUpdateTimesStoreKey = "vesk_feature_update_times";

    /// <summary>The current user's attributes.</summary>
    public static UserAttributes Current => RemoteConfigEngine.GetInstance()?.UserAttributes ?? new(values: null);

    /// <summary>Returns the version's digits as a number: 2.9.1 becomes 291.</summary>
    public static int ConvertVersionToInt(string version) => int.Parse(version.Replace(".", ""));

    public static JObject GetCachedAttributes() => ConfigSdkKeyValueStore.GetJson<JObject>(AttributesStoreKey) ?? [];

    public JToken? GetAttribute(string key) => values?[key];

    public void SetAttribute(string key, JToken? value, bool save = true)
    {
        if (values is null || string.IsNullOrWhiteSpace(key))
            return;
        // A null value does not remove the key. Json.NET stores a JSON null, and GetAttribute then
        // returns a token of type Null instead of null. Use RemoveAttribute to drop a key.
        values[key] = value;
        if (save)
            SaveAttributes();
    }

    public void SetAttributes(Dictionary<string, JToken?> attributes)
    {
        // Blank keys are skipped by SetAttribute; the others are still set and saved.
        foreach (var (key, value) in attributes)
            SetAttribute(key, value, save: false);
        SaveAttributes();
    }

    public void RemoveAttribute(string key)
    {
        values?.Remove(key);
        SaveAttributes();
    }

    public void SaveAttributes()
    {
        if (values is not null)
            ConfigSdkKeyValueStore.SetString(AttributesStoreKey, values.ToString(Formatting.None));
    }

    public void SetUserAndPlatformAttributes(string userid, string platform)
    {
        // Only a missing list is created, so enrollments from earlier starts survive. Both arrays
        // are created together because they are paired by index, and the SetAttributes call below
        // saves them.
        if (GetAttribute(ENTERED_EXPERIMENT_NAMES) is null)
        {
            SetAttribute(ENTERED_EXPERIMENT_NAMES, new JArray(), save: false);
            SetAttribute(ENTERED_EXPERIMENT_VARIATIONS, new JArray(), save: false);
        }
        // The version may hold only digits and dots, or int.Parse throws. The dictionary is built
        // before SetAttributes runs, so in that case none of these three attributes changes.
        SetAttributes(
            new()
            {
                [APP_VERSION] = ConvertVersionToInt(App.Version),
                [USER_ID] = userid,
                [PLATFORM] = platform,
            }
        );
    }

    public void SetSessionAttributes(string installVersion, string appVersion, long installDate, int inactiveDayCount)
    {
        if (!IsConfigEngineInitialized())
            return;
        // Each call starts a new session: the start time is taken from the device clock and the
        // activation order goes back to 0. The app version given here replaces the one from
        // SetUserAndPlatformAttributes.
        SetAttributes(
            new()
            {
                [INSTALL_VERSION] = ConvertVersionToInt(installVersion),
                [INSTALL_DATE] = installDate,
                [SESSION_START] = ConfigUtils.GetDeviceTimeMs(),
                [APP_VERSION] = ConvertVersionToInt(appVersion),
                [INACTIVE_DAY_COUNT] = inactiveDayCount,
                [FEATURE_ACTIVATION_ORDER] = 0,
            }
        );
    }

    /// <summary>Saves the country. If it is unknown at this start, the saved country is kept.</summary>
    public void SetCountry(string? countryCode)
    {
        if (!IsConfigEngineInitialized() || string.IsNullOrWhiteSpace(countryCode))
            return;
        // The install country is written once and then kept. After a first start with DE and a
        // later one with FR, install_country is DE and country is FR. The test for the Null type
        // is needed because a stored JSON null is a token, not a C# null.
        if (GetAttribute(INSTALL_COUNTRY) is null or { Type: JTokenType.Null })
            SetAttribute(INSTALL_COUNTRY, countryCode, save: false);
        // This call saves, which also writes the install country set just before.
        SetAttribute(COUNTRY, countryCode);
    }

    /// <summary>Saves the user's variation in an experiment. Returns whether the experiment or the variation is new.</summary>
    public ExperimentEnrollment SaveExperimentEnrollment(string experimentName, int variationId, JToken? value)
    {
        // The variation -1 goes with NOT_ENTER and tells the caller that no enrollment was
        // recorded.
        if (values is null)
            return new(experimentName, -1, ExperimentEnrollmentStatus.NOT_ENTER, value);
        // A missing or non-array attribute gives a new empty array, which becomes part of the
        // attributes only when SaveEnteredExperiments stores it.
        var names = GetAttribute(ENTERED_EXPERIMENT_NAMES) as JArray ?? [];
        var variations = GetAttribute(ENTERED_EXPERIMENT_VARIATIONS) as JArray ?? [];
        var variation = $"{experimentName}_{variationId}";
        // The position found here is used in both arrays. With names a, b and variations a_0, b_2,
        // enrolling b in variation 1 finds index 1, sees that b_2 differs from b_1, replaces it
        // and returns UPDATE.
        var index = names.ToList().FindIndex(name => name.ToString() == experimentName);
        var isNewExperiment = index < 0;
        if (isNewExperiment)
        {
            names.Add(experimentName);
            variations.Add(variation);
            SaveEnteredExperiments(names, variations);
            return new(experimentName, variationId, ExperimentEnrollmentStatus.NEW_ENTER, value);
        }

        var isSavedVariationMissing = index >= variations.Count;
        // The name has no partner in the variations, so nothing is changed or saved.
        if (isSavedVariationMissing)
            return new(experimentName, -1, ExperimentEnrollmentStatus.NOT_ENTER, value);
        // An unchanged enrollment returns before any write to the store.
        if (variations[index].ToString() == variation)
            return new(experimentName, variationId, ExperimentEnrollmentStatus.ALREADY_ENTERED, value);
        variations[index] = variation;
        SaveEnteredExperiments(names, variations);
        return new(experimentName, variationId, ExperimentEnrollmentStatus.UPDATE, value);
    }

    /// <summary>
    /// Both arrays go into one SetAttributes call, so a single write stores the pair and the saved
    /// lists stay in step.
    /// </summary>
    private void SaveEnteredExperiments(JArray names, JArray variations) =>
        SetAttributes(new() { [ENTERED_EXPERIMENT_NAMES] = names, [ENTERED_EXPERIMENT_VARIATIONS] = variations });

    private bool IsConfigEngineInitialized()
    {
        if (values is null)
            ConfigLogger.LogWarning("Vesk not initialized");
        return values is not null;
    }
}
