/*
 * Shares one booster record through a lazily created instance: Init replaces the record, and a
 * lookup returns the first booster with the ID, or null if there is no record or match.
 */
namespace RibbonRoom;

/// <summary>Holds the booster record in force.</summary>
public class BoostersManager : ConfigManagerBase
{
    private static BoostersManager? _instance;

    public static BoostersManager Instance => _instance ??= new();

    public BoosterConfigModel? BoosterConfigModel { get; private set; }

    public void Init(BoosterConfigModel model) => BoosterConfigModel = model;

    public BoosterElementModel? GetBoosterElementModel(int id) => BoosterConfigModel?.Values.Find(booster => booster.ID == id);
}
