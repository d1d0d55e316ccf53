namespace RibbonRoom;

/// <summary>A holder of remote records that the balance handler fills after each fetch.</summary>
public abstract class ConfigManagerBase;
