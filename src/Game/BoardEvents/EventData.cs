namespace VevazAzovaz.BoardEvents;

/// <summary>The look of one board event outside its board. Schedule and energy are those of the current event's configuration.</summary>
public class EventData
{
    /// <summary>The round picture of the home icon and of the curtain's brooch.</summary>
    public Sprite? Emblem;
    public Sprite? HeaderImage;
    public Sprite? EventPoint;
    public Sprite? EnergyImage;
    public Sprite? Curtain;

    /// <summary>For the explanation: a spawner, two equal items and what they become, and an item that a task wants.</summary>
    public List<Sprite> InfoPictures = [];

    public int Index => Config?.Index ?? -1;
    public string EventTag => Config?.EventTag ?? "";
    public bool UseDefaultEnergies => Config?.UseDefaultEnergies ?? false;
    public int MaxUserEnergy => Config?.MaxUserEnergy ?? 100;
    public LevelData? Levels => Config?.Levels;
    public List<BoardPositionData>? InitialPositionData => Config?.InitialPositionData;

    private static EventBoardConfigItem? Config => Live.Features?.BoardEventHandler.GetCurrentBoardEventConfigItem();

    public long GetEventEndUnix() => Config?.EventFinishUnix() ?? 0;

    public long GetEnergyUpdateNextMs() => Config?.GetEnergyUpdateNextMs() ?? 120_000;

    public string Text(string key) => Localizer.Instance.GetLocalizedFromBoardEventTable(Index, key);
}

/// <summary>The board of a board event.</summary>
public class BoardEventBoardData : BoardData;
