using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Reads the values that the config service delivers, and completes them with built-in values.</summary>
public static class RemoteValueReader
{
    /// <summary>Converts a value from the config service, with the same rules that apply when the game uses it.</summary>
    /// <exception cref="JsonException">The value cannot be converted to this config.</exception>
    public static object? ReadValue(this RemoteFeature feature, JToken? remoteValue) =>
        feature.ConvertValue(remoteValue is null ? null : FillMissingConfigValues(feature.Key, remoteValue));

    /// <exception cref="JsonException">The value cannot be read or is incomplete. The last valid value then stays active.</exception>
    public static void ValidateRemoteValue(string featureKey, JToken? remoteValue)
    {
        if (AllRemoteFeatures.FindFeature(featureKey)?.ReadValue(remoteValue) is IRemoteConfig { HasAllRequiredValues: false })
            throw new JsonException("it is incomplete");
    }

    /// <summary>
    /// Copies missing numbers and texts from the built-in config to a delivered one, so that a forgotten price doesn't make something free.
    /// Missing lists and booleans are not copied. If the config disables its feature, missing members are taken from the default profile,
    /// because players still get their rewards.
    /// </summary>
    public static JToken FillMissingConfigValues(string featureKey, JToken remoteValue)
    {
        if (remoteValue is not JObject config || AllRemoteFeatures.FindFeature(featureKey) is not { } feature)
            return remoteValue;
        // If the config is marked as default, the built-in config is used instead, so there is nothing to fill.
        var isDefaultMarker = feature.BuiltInValue is IRemoteConfig && IsConfigMemberTrue(config, "IsDefault");
        if (isDefaultMarker)
            return AllRemoteFeatures.DefaultConfigDefinitions[featureKey].DefaultValue!;

        var filled = (JObject)config.DeepClone();
        var mainConfig = filled["MainConfig"] as JObject ?? filled;
        var isDisabled = IsConfigMemberTrue(mainConfig, "Disable");
        if (isDisabled)
            AddConfigValuesForPendingRewards(featureKey, filled, mainConfig);
        FillMissingNumbersAndTexts(filled, feature.BuiltInJson);
        return filled;
    }

    private static bool IsConfigMemberTrue(JObject config, string memberName) =>
        (bool?)config.GetValue(memberName, StringComparison.OrdinalIgnoreCase) == true;

    private static void AddConfigValuesForPendingRewards(string featureKey, JObject config, JObject mainConfig)
    {
        var defaultConfig = LocalConfigProfile.FindFeatureOverride(featureKey);
        if (defaultConfig is null)
            return;
        AddMissingMembers(config, defaultConfig);
        AddMissingMembers(mainConfig, defaultConfig["MainConfig"] ?? defaultConfig);
    }

    private static void AddMissingMembers(JObject config, JToken source)
    {
        foreach (var member in source.OfType<JProperty>())
            config.TryAdd(member.Name, member.Value);
    }

    private static void FillMissingNumbersAndTexts(JObject config, JToken builtIn)
    {
        foreach (var builtInMember in builtIn.OfType<JProperty>())
        {
            var deliveredMember = config.Property(builtInMember.Name, StringComparison.OrdinalIgnoreCase);
            if (deliveredMember?.Value is JObject part)
            {
                FillMissingNumbersAndTexts(part, builtInMember.Value);
                continue;
            }
            var isMissing = deliveredMember?.Value is null or { Type: JTokenType.Null };
            var isNumberOrText = builtInMember.Value.Type is JTokenType.Integer or JTokenType.Float or JTokenType.String;
            if (!isMissing || !isNumberOrText)
                continue;
            // The delivered config may write the member's name with other upper and lower case. Its spelling is kept, because a second
            // member would be added otherwise.
            var memberName = deliveredMember?.Name ?? builtInMember.Name;
            config[memberName] = builtInMember.Value;
        }
    }
}
