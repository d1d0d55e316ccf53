namespace RibbonRoom;

/// <summary>The names under which services know this device.</summary>
public class IdentifierEntity
{
    public string DeviceID = "";
    public string? AndroidFCMToken;
    public string? ADID;
    public string? IosFCMToken;

    public IdentifierEntity() { }

    public IdentifierEntity(string deviceID) => DeviceID = deviceID;

    public string? SetAdvertisingID(string? id) => ADID = id;
}

/// <summary>Where the server last placed the player.</summary>
public class RemoteConfigEntity
{
    public string? Country;
}

/// <summary>How smoothly the session ran.</summary>
public class FpsEntity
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

/// <summary>Which advertisement brought the player. The member names are those of the attribution service.</summary>
public class AttributionEntity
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
