namespace RibbonRoom;

/// <summary>The IDs by which services identify this device.</summary>
public class DeviceIdsEntity
{
    public string DeviceID = "";
    public string? AndroidFCMToken;
    public string? ADID;
    public string? IosFCMToken;

    public DeviceIdsEntity() { }

    public DeviceIdsEntity(string deviceID) => DeviceID = deviceID;

    public string? SetAdvertisingID(string? advertisingId) => ADID = advertisingId;
}

/// <summary>The player's country according to the server's last response.</summary>
public class PlayerCountryEntity
{
    public string? Country;
}

/// <summary>The frame rates of the current session.</summary>
public class SessionFpsEntity
{
    public float FpsMax,
        FpsMin,
        FpsMean,
        FpsBelow50,
        FpsBelow40,
        FpsBelow30,
        FpsBelow20;
    public float FpsMedian,
        FpsStandardDeviation,
        SevereStutterEvents;
}

/// <summary>The advertisement that led the player to the game. Members are named as in the attribution service.</summary>
public class InstallAdAttributionEntity
{
    public bool IsProcessed;
    public string? ad_id,
        af_ad,
        af_ad_id,
        af_c_id;
    public float af_cost_value;
    public string? af_siteid,
        campaign,
        campaign_id,
        media_source;
    public float af_cpi;
    public string? af_status;
}
