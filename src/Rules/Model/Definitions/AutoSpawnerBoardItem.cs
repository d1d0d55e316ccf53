namespace RibbonRoom;

/// <summary>A spawner that automatically places its items in the free cells around it.</summary>
public class AutoSpawnerBoardItem : RechargingSpawnerBoardItem;
