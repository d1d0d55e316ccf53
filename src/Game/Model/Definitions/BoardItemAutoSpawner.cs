namespace RibbonRoom;

/// <summary>A spawner that lets its items out by itself, into the free cells around it.</summary>
public class BoardItemAutoSpawner : BoardItemSpawnerData;
