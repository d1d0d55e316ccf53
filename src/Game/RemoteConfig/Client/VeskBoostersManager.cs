/*
 * Keeps one booster model, which Init replaces as a whole; a lookup returns the first booster in
 * its list with that ID, or null while no model is set.
 */
namespace VevazAzovaz.RemoteConfig;

/// <summary>Holds the booster record in force.</summary>
public class VeskBoostersManager : VeskManagerBase
{
    private static VeskBoostersManager? _instance;

    public static VeskBoostersManager Instance => _instance ??= new();

    public VeskBoosterConfigModel? VeskBoosterConfigModel { get; private set; }

    public void Init(VeskBoosterConfigModel model) => VeskBoosterConfigModel = model;

    public VeskBoosterElementModel? GetBoosterElementModel(int id) => VeskBoosterConfigModel?.Values.Find(booster => booster.ID == id);
}
