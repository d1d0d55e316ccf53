/*
 * Decides whether the attribution service's answer becomes the player's saved attribution, and
 * copies it to the user attributes. SaveOrRestoreAttributionOnce takes the first answer and either
 * saves it, restores a missing user attribute from the save, or leaves both alone. Saving filters
 * the answer, builds _attributionEntity from it, sets the user attributes and then fills the
 * player's save. The result is announced through ReportAttributionData even when the player's
 * level is too high for saving.
 */
using System.Globalization;
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

public sealed partial class AdAttributionController
{
    /// <summary>Copies the attribution to the player's save. Called again later, because a new player may not have a save yet.</summary>
    public void CopyAttributionToPlayerSave()
    {
        // Needs both the player and the entity. If either is missing nothing happens, and
        // _attributionEntity keeps the data for a later call.
        if (CurrentGame.Player is { } player && _attributionEntity != null)
        {
            player.AttributionEntity = _attributionEntity;
            LogManager.LogAlways("Appsflyer entity set correctly");
        }
    }

    private static string? SavedMediaSource => CurrentGame.Player?.AttributionEntity?.media_source;

    /// <summary>
    /// Returns true if a new media source (the advertiser that brought the player) may be saved. An existing media source is never
    /// replaced.
    /// </summary>
    private static bool CanSaveNewMediaSource() =>
        !HasSavedAttribution || (CanFillMissingMediaSourceAttribute() && string.IsNullOrWhiteSpace(SavedMediaSource));

    /// <summary>
    /// The level limit is inclusive, so a player of level 5 still qualifies. A null attribute
    /// becomes an empty text here and counts as missing.
    /// </summary>
    private static bool CanFillMissingMediaSourceAttribute() =>
        CurrentGame.PlayerLevel <= MaxPlayerLevelForMediaSourceChange
        && string.IsNullOrWhiteSpace($"{UserAttributes.Current.GetAttribute(MediaSourceKey)}");

    private void SaveOrRestoreAttributionOnce(IReadOnlyDictionary<string, string> attributionData, long durationMs)
    {
        // The flag is set before any work, so a second answer is ignored. IsAttributionKnown reads
        // it too, so the start of the game can go on even if nothing gets saved.
        if (_isAttributionRequestFinished)
            return;
        _isAttributionRequestFinished = true;
        bool canSaveNewMediaSource = CanSaveNewMediaSource();
        // When both parts hold, the save is known to have a media source: a blank one would have
        // made canSaveNewMediaSource true. So the attribute is never restored from a blank value.
        bool mustRestoreMediaSource = !canSaveNewMediaSource && CanFillMissingMediaSourceAttribute();
        if (mustRestoreMediaSource)
            UserAttributes.Current.SetAttribute(MediaSourceKey, SavedMediaSource);
        LogManager.Log(
            $"Appsflyer isValidToUpdateConversionData {canSaveNewMediaSource} onConversionDataSuccess : {string.Join(", ", attributionData)}"
        );
        if (canSaveNewMediaSource)
            SaveAndReportAttributionData(attributionData, durationMs);
    }

    private void SaveAndReportAttributionData(IReadOnlyDictionary<string, string> attributionData, long durationMs)
    {
        // Builds a new dictionary, so adding the media source below does not change the caller's
        // data, which may be the shared OrganicAttributionData.
        var data = attributionData.Where(entry => SavedAttributionKeys.Contains(entry.Key)).ToDictionary();
        // An organic answer may come without a media source, as OrganicAttributionData does.
        // Filling it in gives these players the source Organic instead of an empty one.
        if (data.GetValueOrDefault(AttributionStatusKey) == OrganicMediaSource)
            data[MediaSourceKey] = OrganicMediaSource;
        // Checked again because CanSaveNewMediaSource ignores the level for a player without saved
        // attribution. At level 6 such an answer is reported but not saved.
        if (CurrentGame.PlayerLevel <= MaxPlayerLevelForMediaSourceChange)
            SaveAttribution(data);
        else
            LogManager.Log(
                $"Appsflyer SetVeskAppsflyerAttributes skipped because level is higher than {MaxPlayerLevelForMediaSourceChange}"
            );
        // Must come after saving, because the event also carries HasSavedAttribution, which is
        // read at this moment.
        ReportAttributionData(isSuccess: true, "", data, durationMs);
    }

    private void SaveAttribution(Dictionary<string, string> data)
    {
        _attributionEntity = CreateAttributionEntity(data);
        // Testers can replace the media source by opening the game with a special link.
        string testerSource = KeyValueStore.GetString(ConfigClient.MediaSourceOverrideStoreKey);
        // The tester's source goes only into the user attributes. The entity, and with it the
        // player's save, keeps the media source from the service.
        string? mediaSource = string.IsNullOrEmpty(testerSource) ? _attributionEntity.media_source : testerSource;
        SetUserAttributesFromAttribution(_attributionEntity, mediaSource);
        LogManager.LogAlways($"Appsflyer Vesk SetAttributes called. Appsflyer media_source: {mediaSource}");
        CopyAttributionToPlayerSave();
    }

    /// <summary>
    /// Takes over only some of the SavedAttributionKeys. Others, such as adgroup and af_channel,
    /// reach only the event raised by ReportAttributionData. IsProcessed is what
    /// HasSavedAttribution looks for once the entity is in the save.
    /// </summary>
    private static InstallAdAttributionEntity CreateAttributionEntity(Dictionary<string, string> data)
    {
        return new()
        {
            IsProcessed = true,
            ad_id = GetText("ad_id"),
            af_ad = GetText("af_ad"),
            af_ad_id = GetText("af_ad_id"),
            af_c_id = GetText("af_c_id"),
            af_cost_value = GetNumber("af_cost_value"),
            af_siteid = GetText("af_siteid"),
            campaign = GetText("campaign"),
            campaign_id = GetText("campaign_id"),
            media_source = GetText(MediaSourceKey),
            af_cpi = GetNumber("af_cpi"),
            af_status = GetText(AttributionStatusKey),
        };

        string GetText(string key) => data.GetValueOrDefault(key, "");
        // Reads numbers with a decimal point whatever the device's language. A missing key gives
        // an empty text, which does not parse and so becomes 0.
        float GetNumber(string key) => float.TryParse(GetText(key), CultureInfo.InvariantCulture, out float number) ? number : 0;
    }

    /// <summary>
    /// Takes the media source separately, because it may differ from the one in the entity.
    /// </summary>
    private static void SetUserAttributesFromAttribution(InstallAdAttributionEntity attribution, string? mediaSource) =>
        UserAttributes.Current.SetAttributes(
            new Dictionary<string, JToken?>
            {
                ["ad_id"] = attribution.ad_id,
                ["af_ad"] = attribution.af_ad,
                ["af_ad_id"] = attribution.af_ad_id,
                ["af_c_id"] = attribution.af_c_id,
                ["af_cost_value"] = attribution.af_cost_value,
                ["af_siteid"] = attribution.af_siteid,
                ["campaign"] = attribution.campaign,
                ["campaign_id"] = attribution.campaign_id,
                [MediaSourceKey] = mediaSource,
                ["af_cpi"] = attribution.af_cpi,
                [AttributionStatusKey] = attribution.af_status,
            }
        );
}
